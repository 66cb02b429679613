import type { Row } from './row.ts'
import { headerIndex } from './table.ts'

/** Such as "1.200", "-1.200.000 €" or "1.200,50", but neither "0.125" nor the address of a computer. */
const grouped = /^[^\d.,]*[1-9]\d{0,2}(?:\.\d{3}){1,2}(?:,\d+)?[^\d.,]*$/
const decimalPoint = /^-?\d+\.\d+$/
/** Such as "2,5" or "1.200,50 €", but not "Room 1,2". */
const decimalComma = /^[^\d.,\p{L}]*\d[\d.]*,\d\d?\D*$/u
const twoGroups = /\.\d{3}\.\d{3}/

/**
 * Where a comma stands before decimals, "1.200" is more than a thousand. It is written "1200" here, which everybody
 * reads the same, unless its column also has numbers such as "1.5". A table that has them and no comma in any number
 * stays as it is: in Switzerland, for one, a point stands before decimals. Where nothing tells which of them it is,
 * one of the numbers comes back as well.
 */
export const withPlainWholeNumbers = (
  records: readonly Row[],
): { readonly records: readonly Row[]; readonly doubtful?: string } => {
  const start = headerIndex(records) + 1
  const others = new Set<number>()
  let [hasPoint, hasComma, hasTwoGroups] = [false, false, false]
  for (const row of records.slice(start))
    for (const [column, cell] of row.entries()) {
      hasComma ||= decimalComma.test(cell)
      if (!cell.includes('.') || others.has(column)) continue
      if (grouped.test(cell)) {
        hasTwoGroups ||= twoGroups.test(cell)
        continue
      }
      others.add(column)
      hasPoint ||= decimalPoint.test(cell)
    }
  if (hasPoint && !hasComma) return { records }
  const isGrouped = (cell: string, column: number): boolean =>
    cell.includes('.') && !others.has(column) && !cell.includes(',')
  const plain = (cell: string, column: number): string =>
    isGrouped(cell, column) ? cell.replaceAll('.', '') : cell
  const doubtful =
    hasComma || hasTwoGroups ? undefined : records.slice(start).flatMap((row) => row.find(isGrouped) ?? [])[0]
  return {
    records: records.map((row, index) => (index < start ? row : row.map(plain))),
    ...(doubtful && { doubtful: doubtful.trim() }),
  }
}
