/** How many signs two texts have in common at their beginning, and how many of the others at their end. */
export const commonEnds = (
  one: ArrayLike<string>,
  other: ArrayLike<string>,
): { readonly start: number; readonly end: number } => {
  const shortest = Math.min(one.length, other.length)
  let start = 0
  while (start < shortest && one[start] === other[start]) start++
  let end = 0
  while (end < shortest - start && one[one.length - 1 - end] === other[other.length - 1 - end]) end++
  return { start, end }
}
