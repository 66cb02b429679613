/** The length of the shortest piece of the text that holds the characters in their order; null when none does. */
const spanOf = (characters: string, text: string): number | null => {
  let shortest: number | null = null
  for (
    let start = text.indexOf(characters[0] ?? '');
    start >= 0;
    start = text.indexOf(characters[0] ?? '', start + 1)
  ) {
    let end = start
    for (const character of characters.slice(1)) {
      end = text.indexOf(character, end + 1)
      if (end < 0) return shortest
    }
    shortest = Math.min(shortest ?? Number.POSITIVE_INFINITY, end - start + 1)
  }
  return shortest
}

/**
 * The last resort: the item whose text holds all characters of the query in their order, closest together.
 * "ppt" is "PowerPoint".
 */
export const fuzzyFind = <Item>(
  query: string,
  items: readonly Item[],
  textOf: (item: Item) => string,
): Item | null => {
  const wanted = query.toLowerCase()
  const characters = wanted.replace(/\s+/g, '')
  if (!characters) return null
  let best: { item: Item; span: number } | null = null
  for (const item of items) {
    const text = textOf(item).toLowerCase()
    const span = text === wanted ? 0 : spanOf(characters, text)
    if (span !== null && (!best || span < best.span)) best = { item, span }
  }
  return best?.item ?? null
}
