/** One event of an answer that is sent while it is written. */
export interface AnswerEvent {
  readonly choices: readonly {
    readonly index: number
    readonly finish_reason: string | null
    readonly delta: Delta
  }[]
  readonly [more: string]: unknown
}

interface Delta {
  readonly role?: string
  readonly content?: string | null
  readonly reasoning_content?: string
  readonly tool_calls?: readonly { readonly index: number; readonly [more: string]: unknown }[]
}

/** The same answer for somebody who wants it in one piece. */
export const joinEvents = (events: readonly AnswerEvent[]): object => {
  const choices = events.flatMap((event) => event.choices)
  const deltas = choices.map(({ delta }) => delta)
  const reasoning = deltas.map(({ reasoning_content: thought = '' }) => thought).join('')
  const calls = deltas.flatMap(({ tool_calls: some = [] }) => some.map(({ index: _, ...call }) => call))
  const message = {
    role: 'assistant',
    content: deltas.map(({ content }) => content ?? '').join(''),
    ...(reasoning && { reasoning_content: reasoning }),
    ...(calls.length > 0 && { tool_calls: calls }),
  }
  const finish = choices.at(-1)?.finish_reason
  return {
    ...events.at(-1),
    choices: [{ finish_reason: finish, index: 0, message }],
    object: 'chat.completion',
  }
}
