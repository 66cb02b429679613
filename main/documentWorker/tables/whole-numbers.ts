import { headerIndex, type Row } from './table.ts'

/** Such as "1.200", "-1.200.000 €" or "1.200,50", but neither "0.125" nor the address of a computer. */
const grouped = /^[^\d.,]*[1-9]\d{0,2}(?:\.\d{3}){1,2}(?:,\d+)?[^\d.,]*$/

/**
 * Where a comma stands before decimals, "1.200" is more than a thousand. It is written "1200" here, which everybody
 * reads the same, unless its column also has numbers such as "1.5".
 */
export const withPlainWholeNumbers = (records: readonly Row[]): readonly Row[] => {
  const start = headerIndex(records) + 1
  const others = new Set<number>()
  for (const row of records.slice(start))
    for (const [column, cell] of row.entries())
      if (cell.includes('.') && !others.has(column) && !grouped.test(cell)) others.add(column)
  const plain = (cell: string, column: number): string =>
    cell.includes('.') && !others.has(column) && !cell.includes(',') ? cell.replaceAll('.', '') : cell
  return records.map((row, index) => (index < start ? row : row.map(plain)))
}
