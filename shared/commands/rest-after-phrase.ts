/** Chinese and Japanese put no blank between the phrase and what follows. */
const writtenWithoutBlanks = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]$/u

/** What follows the phrase, in the words of the speaker, or null when the text doesn't begin with it. */
export const restAfterPhrase = (text: string, phrase: string): string | null => {
  const start = phrase.trim().toLowerCase()
  if (!start || !text.toLowerCase().startsWith(start)) return null
  const rest = text.slice(start.length)
  if (!writtenWithoutBlanks.test(start) && !/^[\s,:]/.test(rest)) return null
  return rest.replace(/^[\s,:、，：]+/u, '').trim() || null
}
