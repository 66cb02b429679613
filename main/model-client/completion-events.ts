/** What the server says while it writes. Which fields are there differs from event to event. */
export interface CompletionEvent {
  readonly choices?: readonly {
    readonly delta?: { readonly content?: string | null; readonly reasoning_content?: string | null }
  }[]
  readonly usage?: { readonly prompt_tokens?: number; readonly completion_tokens?: number } | null
  readonly timings?: {
    readonly prompt_n?: number
    readonly prompt_ms?: number
    readonly predicted_n?: number
    readonly predicted_ms?: number
  }
  /** The server gave up after it had begun to answer. */
  readonly error?: { readonly code?: number; readonly message?: string }
}

const FIELD = 'data:'

/** Null for what says nothing: blank lines, other fields, broken events. */
const eventOf = (line: string): CompletionEvent | null => {
  if (!line.startsWith(FIELD)) return null
  try {
    const event: unknown = JSON.parse(line.slice(FIELD.length))
    return typeof event === 'object' ? event : null
  } catch {
    return null
  }
}

/** Reads the events of an answer until the server says that it is done. */
export async function* readCompletionEvents(
  body: AsyncIterable<Uint8Array>,
): AsyncGenerator<CompletionEvent, void> {
  const decoder = new TextDecoder()
  let rest = ''
  for await (const bytes of body) {
    const lines = (rest + decoder.decode(bytes, { stream: true })).split('\n')
    rest = lines.pop() ?? ''
    for (const line of lines.map((text) => text.trim())) {
      if (line.startsWith(FIELD) && line.slice(FIELD.length).trim() === '[DONE]') return
      const event = eventOf(line)
      if (event) yield event
    }
  }
}
