import { describe, expect, it, test } from 'vitest'
import { encodeParts, OfficePackage } from '../packages/index.ts'
import { addToWorkbook } from './editing/append-to-workbook.ts'
import { replaceInWorkbook } from './editing/change-workbook.ts'
import { markdownToXlsx } from './markdown-to-xlsx.ts'
import { openWorkbook, type Workbook } from './workbook.ts'
import { builtInStyle, readWorkbookStyle } from './workbook-style.ts'
import { workbookToMarkdown } from './xlsx-to-markdown.ts'

const relations = (...types: [type: string, target: string][]) =>
  `<Relationships>${types.map(([type, target], index) => `<Relationship Id="r${index}" Type="http://x/${type}" Target="${target}"/>`).join('')}</Relationships>`

const rows = `
  <row r="1"><c r="A1" t="s"><v>0</v></c></row>
  <row r="3"><c r="A3" t="s"><v>1</v></c><c r="B3" t="s"><v>2</v></c><c r="C3" t="s"><v>3</v></c></row>
  <row r="4"><c r="A4" s="2" t="s"><v>4</v></c><c r="B4" s="3"><v>1200.5</v></c><c r="C4" s="1"><v>46082.25</v></c></row>
  <row r="5"><c r="A5" t="inlineStr"><is><t>Li|Co</t></is></c><c r="B5" s="3"><v>3</v></c></row>
  <row r="7" ht="30"/>`

/** As a spreadsheet program writes it, with a table in it, notes on cells, and a text whose parts look different. */
const files = (data = rows, more: Readonly<Record<string, string>> = {}): Record<string, string> => ({
  '[Content_Types].xml': '<Types></Types>',
  '_rels/.rels': relations(['officeDocument', 'xl/workbook.xml']),
  'xl/workbook.xml':
    '<workbook><workbookPr/><sheets><sheet name="Sales" sheetId="1" r:id="r0"/></sheets></workbook>',
  'xl/_rels/workbook.xml.rels': relations(
    ['worksheet', 'worksheets/sheet1.xml'],
    ['sharedStrings', '/xl/sharedStrings.xml'],
    ['styles', 'styles.xml'],
  ),
  'xl/worksheets/sheet1.xml': `<worksheet><dimension ref="A1:C5"/><sheetData>${data}</sheetData><pageMargins left="1"/></worksheet>`,
  'xl/worksheets/_rels/sheet1.xml.rels': relations(['table', '../tables/table1.xml']),
  'xl/tables/table1.xml':
    '<table ref="A3:C5"><autoFilter ref="A3:C5"/><tableColumns count="3"><tableColumn id="1" name="Name"/><tableColumn id="2" name="Amount"/><tableColumn id="3" name="Day"/></tableColumns></table>',
  'xl/sharedStrings.xml':
    '<sst><si><t>All sales</t></si><si><t>Name</t></si><si><t>Amount</t></si><si><t>Day</t></si><si><r><rPr><b/></rPr><t>Miller</t></r><r><t xml:space="preserve"> &amp; Sons&#10;Berlin</t></r></si></sst>',
  'xl/styles.xml':
    '<styleSheet><numFmts><numFmt numFmtId="170" formatCode="d\\.\\ mmm"/></numFmts><cellXfs><xf numFmtId="0"/><xf numFmtId="170"/><xf numFmtId="0"/><xf numFmtId="4"/></cellXfs></styleSheet>',
  'xl/comments1.xml': '<comments/>',
  ...more,
})

const open = (content = files()): Workbook => openWorkbook(new OfficePackage(encodeParts(content)).pack())
const textOf = ({ file }: Workbook, part: string) => new TextDecoder().decode(file.bytesOf(part))
const sheetOf = (workbook: Workbook) => textOf(workbook, 'xl/worksheets/sheet1.xml')

test('a workbook is read with its title, dates and empty rows', () => {
  expect(workbookToMarkdown(open())).toEqual({
    tooComplex: false,
    markdown: `## Sales

_All sales_

| Name | Amount | Day |
| --- | --- | --- |
| Miller & Sons Berlin | 1200.5 | 2026-03-01 |
| Li\\|Co | 3 |  |`,
  })
})

test.each<[number: string, text: string]>([
  ['1.5E-7', '0.00000015'],
  ['-1.25E+22', '-12500000000000000000000'],
  ['0.1', '0.1'],
])('the number %s reads %s', (number, text) => {
  const workbook = open(files(`<row><c><v>${number}</v></c></row>`))
  expect(workbookToMarkdown(workbook).markdown).toContain(`| ${text} |`)
})

test.each<[what: string, data: string, more?: Readonly<Record<string, string>>]>([
  [
    'formulas',
    '<row r="500"><c r="B500"><f>1+1</f></c></row></sheetData><mergeCells><mergeCell/></mergeCells>',
  ],
  ['merged cells', '</sheetData><mergeCells><mergeCell ref="A1:B1"/></mergeCells>'],
  ['embedded images or charts', '', { 'xl/charts/chart1.xml': '<chart/>' }],
  ['pivot tables', '', { 'xl/pivotTables/pivotTable1.xml': '<x/>' }],
  ['macros', '', { 'xl/vbaProject.bin': '' }],
])('%s make it too complex to change', (reason, data, more) => {
  expect(workbookToMarkdown(open(files(data, more)))).toMatchObject({ tooComplex: true, reason })
})

test('a file that is made to keep its reader busy is given up at once', () => {
  expect(() => workbookToMarkdown(open(files('<a>'.repeat(1_000_000))))).toThrow('nested too deeply')
})

test('only a part of a large sheet is read', () => {
  const cells = (row: number) => `<c><v>${row}</v></c>`.repeat(31)
  const data = Array.from({ length: 250 }, (_, row) => `<row>${cells(row + 1)}</row>`).join('')
  const lines = workbookToMarkdown(open(files(data))).markdown.split('\n')
  expect(lines.slice(-3)).toEqual([
    `| ${Array(30).fill(200).join(' | ')} |`,
    '',
    '_(truncated to 200 rows x 30 columns)_',
  ])
})

const replace = (find: string, replacement: string, isEvery = false) => {
  const workbook = open()
  return { workbook, count: replaceInWorkbook(workbook, { find, replace: replacement, isEvery }) }
}

test.each<[find: string, replacement: string, before: string, after: string]>([
  ['1200.5', '1,300', '<v>1200.5</v>', '<v>1300</v>'],
  ['2026-03-01', '2026-03-02', '<v>46082.25</v>', '<v>46083.25</v>'],
  [
    'Sons',
    '$& <Co>',
    '<c r="A4" s="2" t="s"><v>4</v></c>',
    '<c r="A4" s="2" t="inlineStr"><is><r><rPr><b/></rPr><t xml:space="preserve">Miller</t></r><r><t xml:space="preserve"> &amp; $&amp; &lt;Co&gt;\nBerlin</t></r></is></c>',
  ],
  [
    'Li\\|Co | 3 |',
    'Li | 4 |',
    '<is><t>Li|Co</t></is></c><c r="B5" s="3"><v>3</v>',
    '<is><t xml:space="preserve">Li</t></is></c><c r="B5" s="3"><v>4</v>',
  ],
  [
    '| 3 |  |',
    '| 3 | 2026-03-04 |',
    '<c r="B5" s="3"><v>3</v></c>',
    '<c r="B5" s="3"><v>3</v></c><c r="C5" s="1"><v>46085</v></c>',
  ],
])('%s becomes %s, and nothing else changes', (find, replacement, before, after) => {
  const { count, workbook } = replace(find, replacement)
  expect(count).toBe(1)
  expect(sheetOf(workbook)).toBe(sheetOf(open()).replace(before, () => after))
  const { parts } = workbook.file
  const changed = parts.filter((part) => textOf(workbook, part) !== textOf(open(), part))
  expect(changed).toEqual(['xl/worksheets/sheet1.xml'])
})

test('a workbook whose names all have a prefix stays one', () => {
  const prefixed = Object.entries(files()).map(([name, text]) => [
    name,
    text.replace(/<(\/?)(?=\w)/g, '<$1x:'),
  ])
  const workbook = open(Object.fromEntries(prefixed))
  expect(workbookToMarkdown(workbook)).toEqual(workbookToMarkdown(open()))
  replaceInWorkbook(workbook, { find: 'Sons Berlin | 1200.5', replace: 'Co | 7', isEvery: false })
  addToWorkbook(workbook, 'Kim, 5, 2026-04-01\n\n| new |\n|---|\n| 1 |')
  const { markdown } = workbookToMarkdown(openWorkbook(workbook.file.pack()))
  expect(markdown).toContain('| Miller & Co | 7 | 2026-03-01 |')
  expect(sheetOf(workbook)).not.toMatch(/<\/?\w+[ >/]/)
})

test('the columns of a table are renamed with their cells', () => {
  const { workbook } = replace('Amount', 'Sum "EUR"')
  expect(textOf(workbook, 'xl/tables/table1.xml')).toContain('id="2" name="Sum &quot;EUR&quot;"/>')
  expect(() => replace('Amount', 'name')).toThrow('a name of its own')
})

test('a change that could mean several cells, or rows, isn’t made', () => {
  const { count, workbook } = replace('i', 'x')
  expect([count, sheetOf(workbook)]).toEqual([3, sheetOf(open())])
  expect(sheetOf(replace('i', 'x', true).workbook)).toContain('Berlxn')
  expect(() => replace('| 3 |', '| 3 |\n| 4 |')).toThrow('add or remove rows')
  expect(() => replace('Li\\|Co | 3', 'Li')).toThrow('add or remove rows')
})

describe('added to a workbook', () => {
  const add = (content: string) => {
    const workbook = open()
    addToWorkbook(workbook, content)
    return openWorkbook(workbook.file.pack())
  }
  const text = (content: string) => `<is><t xml:space="preserve">${content}</t></is></c>`

  it('the rows of a table are like those above them', () => {
    const workbook = add('| amount | Name |\n|---|---|\n| 7 | 0012 |\n| 8 | =1+1 |')
    expect(sheetOf(workbook)).toContain(
      `<row r="6"><c r="A6" t="inlineStr">${text('0012')}<c r="B6" s="3"><v>7</v></c></row>`,
    )
    expect(sheetOf(workbook)).toContain(
      `<row r="7" ht="30"><c r="A7" t="inlineStr">${text('=1+1')}<c r="B7" s="3"><v>8</v></c></row>`,
    )
    expect(sheetOf(workbook)).toContain('<dimension ref="A1:C7"/>')
    expect(textOf(workbook, 'xl/tables/table1.xml')).toContain('<table ref="A3:C7"><autoFilter ref="A3:C7"/>')
  })

  it('rows leave the places of buttons on the sheet alone', () => {
    const place = '<controls><anchor><xdr:row>5</xdr:row></anchor></controls>'
    const workbook = open(files(`${rows}</sheetData>${place}<sheetData>`))
    addToWorkbook(workbook, 'Kim, 5, 2026-04-01\nAda\nZoë')
    expect(sheetOf(workbook)).toContain(place)
    expect(workbookToMarkdown(workbook).markdown).toMatch(/\| Ada .*\n\| Zoë /)
  })

  it('a percentage is held as such', () => {
    const more = {
      'xl/styles.xml':
        '<styleSheet><cellXfs><xf numFmtId="0"/><xf numFmtId="0"/><xf numFmtId="0"/><xf numFmtId="9"/></cellXfs></styleSheet>',
    }
    const workbook = open(files(rows, more))
    addToWorkbook(workbook, '| Amount |\n|---|\n| 57.3% |\n| 0.5 |')
    expect(sheetOf(workbook)).toMatch(/<c r="B6" s="3"><v>0.573<.*<c r="B7" s="3"><v>0.5</)
  })

  it('lines become rows of the first sheet', () => {
    const { markdown } = workbookToMarkdown(add('Kim, 5, 2026-04-01\n\nhello'))
    expect(markdown).toMatch(/\| Kim \| 5 \| 2026-04-01 \|\n\| hello \| {2}\| {2}\|$/)
  })

  it.each([
    ['without names', '| Milk | 3 |\n|---|---|\n| Eggs | 12 |\n| Bread | 1 |', '| Col1 | Col2 |'],
    [
      'with one without a name',
      '| Name | | Price |\n|---|---|---|\n| Lamp | x | 5 |',
      '| Name | Col2 | Price |',
    ],
    [
      'with names in two lines',
      '| Shop | 2025 | | 2026 | |\n|---|---|---|---|---|\n| | Sales | Costs | Sales | Costs |\n| North | 1 | 2 | 3 | 4 |',
      '| Shop | 2025 Sales | 2025 Costs | 2026 Sales | 2026 Costs |',
    ],
  ])('a row goes below a table %s', async (_what, content, names) => {
    const workbook = openWorkbook(await markdownToXlsx(content, {}))
    const before = workbookToMarkdown(workbook).markdown
    const row = names.replaceAll(/[^|]+/g, ' 7 ')
    addToWorkbook(workbook, `${names}\n${names.replaceAll(/[^|]+/g, '---')}\n${row}`)
    expect(before).toContain(names)
    expect(workbookToMarkdown(openWorkbook(workbook.file.pack())).markdown).toBe(`${before}\n${row}`)
  })

  it('a table with other columns gets a sheet', () => {
    const workbook = add('| x | y |\n|---|---|\n| 1 | 2 |\n\n| y | x |\n|---|---|\n| 4 | 3 |')
    const { markdown } = workbookToMarkdown(workbook)
    expect(markdown).toMatch(/## Sheet1\n\n\| x \| y \|\n\| --- \| --- \|\n\| 1 \| 2 \|\n\| 3 \| 4 \|$/)
  })
})

test('a new workbook has a sheet for each table, or a row for each line', async () => {
  const table = '| a | b |\n|---|---|\n| 01 |\n| 2 | 3 | 4 |'
  const read = async (markdown: string, title?: string) => {
    const workbook = openWorkbook(await markdownToXlsx(markdown, { title }))
    return workbookToMarkdown(workbook).markdown
  }
  const body = '| a | b |\n| --- | --- |\n| 01 |  |\n| 2 | 3 |'
  expect(await read(`# Left out\n\n${table}`, 'Q1: a/b')).toBe(`## Q1  a b\n\n${body}`)
  expect(await read(`${table}\n\n${table}`, 'Title')).toBe(`## Sheet1\n\n${body}\n\n## Sheet2\n\n${body}`)
  expect(await read('| **Total** | a<br>b |\n|---|---|\n| **5** | ***** |')).toMatch(
    /\| Total \| a b \|.*\| 5 \| \*{5} \|$/s,
  )
  expect(await read('# One\n\n  two  ', 'x'.repeat(40))).toBe(
    `## ${'x'.repeat(31)}\n\n| # One |\n| --- |\n| two |`,
  )
})

test('the first cell of a template gives headers their look', async () => {
  const more = {
    'xl/styles.xml':
      '<styleSheet><fonts><font/><font><i/><b val="0"/></font></fonts><fills><fill><gradientFill/></fill><fill><patternFill patternType="none"/></fill></fills><cellXfs><xf fontId="1" fillId="1"/><xf fontId="1" fillId="0"/></cellXfs></styleSheet>',
  }
  const styleOf = (style: number) =>
    readWorkbookStyle(open(files(`<row r="1"><c r="A1" s="${style}"><v>1</v></c></row>`, more)))
  const headerFont = '<font><b/><i/></font>'
  expect(styleOf(0)).toEqual({
    ...builtInStyle,
    headerFont,
    headerFill: '<fill><patternFill patternType="none"/></fill>',
  })
  expect(styleOf(1)).toEqual({ ...builtInStyle, headerFont })
  expect(readWorkbookStyle(open(files('', more)))).toEqual(builtInStyle)
})
