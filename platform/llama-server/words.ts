/** A model reads and writes in tokens; here each is a word, or six letters of a longer one. */
const token = /\s*\S{1,6}|\s+$/gs

export const wordsOf = (text: string): string[] => text.match(token) ?? []

/** The number under which a word is known. */
export const idOf = (word: string): number =>
  [...word].reduce((id, letter) => (id * 31 + (letter.codePointAt(0) ?? 0)) % 150_000, 7)

/** How many words two texts begin with alike. */
export const sharedStart = (one: readonly string[], other: readonly string[]): number => {
  const end = one.findIndex((word, index) => word !== other[index])
  return end < 0 ? one.length : end
}
