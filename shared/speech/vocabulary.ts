import { inOneLine } from '#shared/lib'

/** Terms that the recogniser is always told about. */
export const BUILT_IN_DICTATION_VOCABULARY: readonly string[] = ['Norvanta']

/** Characters that the recogniser takes in; a term also costs the separator after it. */
const BUDGET = 400
const SEPARATOR_LENGTH = 2

/** The terms of the person's setting, one a line or separated by commas, after our own. */
export const parseDictationVocabulary = (setting?: string | null): string[] => {
  const terms: string[] = []
  const known = new Set<string>()
  let used = 0
  for (const candidate of [...BUILT_IN_DICTATION_VOCABULARY, ...(setting ?? '').split(/[\n,;]+/)]) {
    const term = inOneLine(candidate)
    if (!term || known.has(term.toLowerCase())) continue
    used += term.length + SEPARATOR_LENGTH
    // The rest is left out, so that people can tell what counts: the beginning of their list.
    if (used > BUDGET) break
    known.add(term.toLowerCase())
    terms.push(term)
  }
  return terms
}

/** What Whisper is told before it listens. */
export const composeWhisperPrompt = (
  prompt: string | undefined,
  vocabulary: readonly string[] | undefined,
): string | undefined => [prompt?.trim(), vocabulary?.join(' ')].filter((part) => part).join(' ') || undefined
