/** A part of a text and what comes in its place. */
export interface TextChange {
  readonly start: number
  readonly end: number
  readonly text: string
}

/** Comparing longer texts word by word would take too long. */
const MAX_COMPARISONS = 4_000_000

const wordsOf = (text: string): string[] =>
  text.match(/[\p{L}\p{N}\p{M}]+|[*_~`]+|\s|[^\p{L}\p{N}\p{M}\s]/gu) ?? []

/** The words that differ between two texts, so that everything between them can stay as it is. */
export const changedWords = (before: string, after: string): TextChange[] => {
  const [one, other] = [wordsOf(before), wordsOf(after)]
  let first = 0
  while (first < one.length && one[first] === other[first]) first++
  let last = 0
  while (last < Math.min(one.length, other.length) - first && one.at(-1 - last) === other.at(-1 - last))
    last++
  const [old, fresh] = [one.slice(first, one.length - last), other.slice(first, other.length - last)]
  const start = one.slice(0, first).join('').length
  if (old.length * fresh.length > MAX_COMPARISONS)
    return [{ start, end: start + old.join('').length, text: fresh.join('') }]

  // How many words two rests have in common.
  const width = fresh.length + 1
  const common = new Uint32Array((old.length + 1) * width)
  const at = (row: number, column: number) => common[row * width + column] ?? 0
  for (let row = old.length - 1; row >= 0; row--)
    for (let column = fresh.length - 1; column >= 0; column--)
      common[row * width + column] =
        old[row] === fresh[column]
          ? at(row + 1, column + 1) + 1
          : Math.max(at(row + 1, column), at(row, column + 1))

  const changes: TextChange[] = []
  let [row, column, position] = [0, 0, start]
  let [from, text] = [start, '']
  const finish = () => {
    if (position > from || text) changes.push({ start: from, end: position, text })
  }
  while (row < old.length || column < fresh.length) {
    if (row < old.length && old[row] === fresh[column]) {
      finish()
      position += old[row]?.length ?? 0
      from = position
      text = ''
      row++
      column++
    } else if (column >= fresh.length || (row < old.length && at(row + 1, column) >= at(row, column + 1))) {
      position += old[row]?.length ?? 0
      row++
    } else text += fresh[column++]
  }
  finish()
  return changes
}
