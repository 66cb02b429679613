/** Whether all words of a search stand in the texts, wherever they are. */
export const isFound = (search: string, texts: readonly string[]): boolean => {
  const text = texts.join(' ').toLowerCase()
  return search
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word))
}
