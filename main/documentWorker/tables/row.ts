export type Row = readonly string[]

/** A cell that the row is too short for counts as empty. */
export const cellOf = (row: Row, column: number): string => row[column]?.trim() ?? ''

export const isSame = (one: Row, other: Row): boolean =>
  one[0] === other[0] && one.join('\n') === other.join('\n')
