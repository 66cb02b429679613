import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { carryOut } from '#main/documentWorker/testing'
import { removeFolder } from '#shared/lib/testing'
import { type Measurement, medianTimes } from './measurement.ts'

const ROWS = 200_000
const regions = ['North', 'South', 'East', 'West']

/** What a shop may have sold in some years. */
const sales = (): string => {
  const rows = Array.from(
    { length: ROWS },
    (_, row) =>
      `${row},Customer ${row % 5000},${regions[row % 4]},${(row * 7919) % 100_000},2026-0${1 + (row % 9)}-11,paid`,
  )
  return `Id,Customer,Region,Amount,Day,State\n${rows.join('\n')}\n`
}

export const tableGroups: Measurement = {
  name: 'table-groups',
  about: `Add up a column for each group of ${ROWS.toLocaleString('en')} rows of a CSV file`,
  unit: 'times reading and splitting the file',
  // Runs of the same build differ by a tenth: 2.2 to 2.5.
  goal: 2.75,
  async run() {
    const folder = mkdtempSync(join(tmpdir(), 'norvanta-table-'))
    try {
      const path = join(folder, 'sales.csv')
      writeFileSync(path, sales())
      const question = {
        operation: 'group_by',
        column: 'Region',
        valueColumn: 'Amount',
        maxResultChars: 5000,
      }
      const group = () => carryOut({ name: 'answer-about-table', args: [path, 'csv', question] })
      const split = () =>
        readFileSync(path, 'utf8')
          .split('\n')
          .map((line) => line.split(','))
      const [time, baseline] = await medianTimes(15, group, split)
      return {
        value: time / baseline,
        baseline: `${Math.round(time)} ms; that alone: ${Math.round(baseline)} ms`,
      }
    } finally {
      removeFolder(folder)
    }
  },
}
