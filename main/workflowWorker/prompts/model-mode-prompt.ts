interface ModelModePrompt {
  /** What the program that leads the conversation tells the model. */
  readonly callerSystemPrompt: string
  /** Norvanta's own tools that take part, by their names. */
  readonly enabledTools: ReadonlySet<string>
  /** The program has tools of its own. */
  readonly hasCallerTools: boolean
  /** What the answer must look like. */
  readonly outputContract: string
}

/** Tools that read a saved text by its id. The last one alone is no reason to explain the ids. */
const readers = ['get_stored_content', 'generate_text', 'summarize_text', 'translate_text']

/** Whether a run with these tools can read a text that it only knows by its id. */
export const canReadSavedTexts = (tools: ReadonlySet<string>): boolean =>
  readers.some((name) => name !== 'translate_text' && tools.has(name))

export const describeOutputContract = (contract: string): string =>
  contract.trim() && `## OUTPUT CONTRACT\n\nYour final reply MUST satisfy this exactly:\n${contract.trim()}`

/** For a model that answers in somebody else's conversation, with ours as helpers that nobody sees. */
export const buildModelModeSystemPrompt = ({
  callerSystemPrompt,
  enabledTools,
  hasCallerTools,
  outputContract,
}: ModelModePrompt): string => {
  const enabled = readers.filter((name) => enabledTools.has(name))
  const rules = [
    'You have internal helper tools. The person you are talking with cannot see them: never mention them, their names, or saved-content ids in your reply, and never describe what you are about to do — just do it.',
    canReadSavedTexts(enabledTools) &&
      `Long messages and tool results in this conversation are saved in full with an id (s1, s2, …) and shown to you only as their opening part. When the answer depends on the rest, pass the id as contentRef to ${enabled.join(' / ')} — they read the whole text, not the part you can see.`,
    enabledTools.has('generate_text') &&
      'For long-form writing — anything longer than a few paragraphs, such as a report, article, document or long email — call generate_text; it can write far more than one reply can hold. Then finish by calling respond_to_user with contentRef set to the generated id and message left empty (or one short lead-in sentence): the saved text becomes your reply exactly. Never retype generated text.',
    enabledTools.has('summarize_text') &&
      'To condense long content, call summarize_text rather than summarizing a preview yourself.',
    hasCallerTools &&
      'The conversation may also give you tools of its own. Call them whenever the task needs them — their results come back as tool messages — and use your internal tools only for the work described above.',
    'When you can answer directly, reply with the answer itself as plain text.',
  ]
  const runtime = rules.flatMap((rule) => (rule ? [`- ${rule}`] : [])).join('\n')
  return [
    callerSystemPrompt.trim() || 'You are a helpful assistant.',
    `## RUNTIME\n${runtime}`,
    describeOutputContract(outputContract),
  ]
    .filter(Boolean)
    .join('\n\n')
}
