/** The largest number, or 0. There may be more of them than a function takes arguments. */
export const largestOf = (numbers: readonly number[]): number =>
  numbers.reduce((largest, number) => Math.max(largest, number), 0)
