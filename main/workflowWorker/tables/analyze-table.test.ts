import { beforeEach, expect, it, test } from 'vitest'
import { carryOut } from '#main/documentWorker/testing'
import { respondToUser, rowsBehind, savedContentOf } from '../content/index.ts'
import { readUserFile } from '../files/read/read-user-file.ts'
import { appendToFile } from '../files/write/append-to-file.ts'
import { writeUserFile } from '../files/write/write-user-file.ts'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { analyzeTableTool } from './index.ts'

const home = homeForTests()
let caller: ToolCaller
let path: string
beforeEach(() => {
  caller = new ToolCaller({}, { host: { 'run-document-job': carryOut } })
  path = home.write('sales.csv', 'Customer,Amount\nMiller,100\nMeier,300\nLi,500\nKim,\n')
})
const ask = (args: Record<string, unknown> = {}) => caller.text(analyzeTableTool, args)
const above = { operation: 'rows', filterColumn: 'amount', filterOperator: 'GT', filterValue: 'avg' }

test('the rows that a condition selects are there for the answer, and for a file', async () => {
  const answer = await ask({ filePath: 'sales.csv', ...above, filterOperator: 'gte' })
  expect(answer).toBe(`${path}
<!-- Table: 4 row(s), 2 column(s).
Filter: Amount gte avg of "Amount" (300) — 2 of 4 rows match. -->

| # | Customer | Amount |
| --- | --- | --- |
| 1 | Meier | 300 |
| 2 | Li | 500 |

Every matching record is listed above, computed over all rows of the file.

<!-- AGENT NOTE: this table is saved — the id is named below. To show it to the user, call respond_to_user with one short sentence AND that id as contentRef; the table is then displayed with your reply. Do NOT retype, reformat, or summarize the rows into the message, and do not pass them through generate_text/summarize_text. -->

Saved as s1 (the table above) and s2 (all 2 matching row(s), every column, as CSV). Pass s1 as contentRef to respond_to_user to show the table with your reply. Use s2 only if the user asks for a file.`)
  const [table, csv] = savedContentOf(caller.context()).items
  expect(csv).toMatchObject({ id: 's2', text: 'Customer,Amount\nMeier,300\nLi,500' })
  expect(table?.text).toBe(
    '| # | Customer | Amount |\n| --- | --- | --- |\n| 1 | Meier | 300 |\n| 2 | Li | 500 |',
  )

  await caller.call(respondToUser, { message: 'These two.' })
  expect(caller.notes.at(-1)?.reply).toEqual({ said: 'These two.', attachment: table?.text })
})

it('keeps what a cell holds that looks like a note for the model', async () => {
  home.write('pages.csv', 'Page,Text\n1,<!-- start\n2,middle\n3,end -->')
  await ask({ filePath: 'pages.csv', operation: 'rows' })
  expect(savedContentOf(caller.context()).items[0]?.text).toContain('| 2 | 2 | middle |')
})

it('brings its rows into documents with every sign in its place', async () => {
  home.write(
    'paths.csv',
    String.raw`Place,Files
\\server\a,*a* <br>`,
  )
  await ask({ filePath: 'paths.csv', operation: 'rows' })
  const filePath = home.at('report.docx')
  await caller.call(writeUserFile, { filePath, contentRef: 's1' })
  await caller.call(appendToFile, { filePath, contentRef: 's2' })
  const row = String.raw`| \\\\server\\a | \*a\* \<br> |`
  expect((await caller.text(readUserFile, { filePath })).split(row)).toHaveLength(3)
})

it('remembers the table that was opened last', async () => {
  expect(await ask()).toContain('no table has been opened yet')
  expect(await caller.text(readUserFile, { filePath: 'sales.csv' })).toContain('NOTE: this is a CSV table')
  expect(await ask({ operation: 'SUM', column: 'Amount' })).toContain('sum of "Amount" = 900')
  home.write('2026/march.csv', 'a,b\n1,2')
  await ask({ filePath: '2026/march.csv' })
  expect(await ask({ filePath: 'march.csv', operation: 'count' })).toContain('count = 1')
  home.write('broken.xlsx', 'no workbook')
  expect(await ask({ filePath: 'broken.xlsx' })).toMatch(
    /^Error \(analyze_table\): This file can’t be opened/,
  )
  expect(await ask()).toContain('can’t be opened')
})

test.each<[args: Record<string, unknown>, answer: string]>([
  [
    { operation: 'median' },
    'Error (analyze_table): unknown operation "median". Use one of: schema, distinct, count,',
  ],
  [{ filePath: 'notes.txt' }, 'is not a table. This tool reads'],
  [{ filePath: 'empty.csv' }, 'has no readable rows.'],
  [{ filePath: 'missing.csv' }, 'Error (analyze_table): "missing.csv" was not found.'],
  [{ filePath: '~/.ssh/keys.csv' }, 'Access denied'],
  [{ ...above, filterOperator: 'near' }, 'unknown filterOperator "near". Use one of: eq, ne, contains,'],
  [{ ...above, filterValue: 'high' }, '"Amount" holds numbers, and "high" is none.'],
  [
    { ...above, filterColumn: 'price' },
    'Nothing was saved. Fix the arguments above and call analyze_table again.',
  ],
])('%j gets an answer that helps', async (args, answer) => {
  home.write('notes.txt', 'a')
  home.write('empty.csv', '\n,,\n')
  expect(await ask({ filePath: path, ...args })).toContain(answer)
  expect(caller.notes.at(-1)?.saved).toEqual([])
})

test.each([
  ['>', 'Li'],
  ['Less than', 'Miller'],
])('the operator "%s" is understood', async (filterOperator, name) => {
  await ask({ filePath: path, ...above, filterOperator })
  const [, csv] = savedContentOf(caller.context()).items
  expect(csv?.text).toMatch(new RegExp(`^Customer,Amount\n${name},\\d+$`))
})

test('a long listing fits into what the model reads, and offers the rest as a file', async () => {
  const rows = Array.from({ length: 1000 }, (_, index) => `Customer ${index},${index},"some, words ${index}"`)
  home.write('long.csv', `Name,Amount,Note\n${rows.join('\n')}`)
  const answer = await ask({ filePath: 'long.csv', operation: 'rows' })
  expect(answer).toMatch(/SHOWING ROWS 1-\d+ OF 1000\./)
  expect(answer).toContain('offer to save s2 with write_user_file under a .csv name.')
  expect(answer.length).toBeLessThan(6000)
  const saved = savedContentOf(caller.context())
  const text = saved.items[0]?.text ?? ''
  expect(text).toMatch(/\n1–\d+ \/ 1000$/)
  expect(rowsBehind(caller.context(), text)?.split('\n')).toHaveLength(1001)
  await ask({ operation: 'rows', columns: 'Note, Name' })
  const chosen = saved.items.at(-2)?.text ?? ''
  expect(rowsBehind(caller.context(), chosen)).toMatch(/^Note,Name\n"some, words 0",Customer 0\n/)
  await ask({ operation: 'rows', columns: 'Name', offset: 5, limit: 2 })
  const few = saved.items.at(-2)?.text ?? ''
  expect(rowsBehind(caller.context(), few)).toBe('Name\nCustomer 5\nCustomer 6')
  expect(await ask({ operation: 'top_n', column: 'Amount', limit: 1 })).toContain(
    'This ranked table IS the answer',
  )
})
