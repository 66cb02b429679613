interface EditOptions {
  /** Two neighbours in the wrong order count as one edit; what was swapped isn't edited again. */
  readonly allowsSwaps?: boolean
}

/** How many characters must be put in, left out or replaced to make one text of the other. */
export const editDistance = (from: string, to: string, { allowsSwaps = false }: EditOptions = {}): number => {
  let beforeLast: number[] = []
  let last = Array.from({ length: to.length + 1 }, (_, column) => column)
  for (let row = 1; row <= from.length; row++) {
    const costs = [row]
    for (let column = 1; column <= to.length; column++) {
      const replaced = (last[column - 1] ?? 0) + (from[row - 1] === to[column - 1] ? 0 : 1)
      const isSwapped = allowsSwaps && from[row - 1] === to[column - 2] && from[row - 2] === to[column - 1]
      const swapped = isSwapped ? (beforeLast[column - 2] ?? 0) + 1 : replaced
      costs.push(Math.min((last[column] ?? 0) + 1, (costs[column - 1] ?? 0) + 1, replaced, swapped))
    }
    beforeLast = last
    last = costs
  }
  return last[to.length] ?? 0
}
