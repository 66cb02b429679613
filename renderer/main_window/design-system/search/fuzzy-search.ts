/** How far apart the letters of `needle` lie in `text` at best; none when they don't occur in this order. */
const tightestMatch = (text: string, needle: string): number | undefined => {
  let best: number | undefined
  for (
    let start = text.indexOf(needle[0] ?? '');
    start >= 0;
    start = text.indexOf(needle[0] ?? '', start + 1)
  ) {
    let end = start
    for (const letter of needle.slice(1)) {
      end = text.indexOf(letter, end + 1)
      if (end < 0) return best
    }
    best = Math.min(best ?? Number.POSITIVE_INFINITY, end - start)
  }
  return best
}

/** The texts that hold the letters of `needle` in order, the closest match first. Case doesn't matter. */
export const fuzzySearch = (haystack: readonly string[], needle: string): string[] => {
  const wanted = needle.toLowerCase()
  if (!wanted) return [...haystack]
  return haystack
    .flatMap((text) => {
      const lower = text.toLowerCase()
      const distance = lower === wanted ? -1 : tightestMatch(lower, wanted)
      return distance === undefined ? [] : { text, distance }
    })
    .sort((one, other) => one.distance - other.distance)
    .map(({ text }) => text)
}
