import {
  coreProperties,
  coreRelationship,
  coreType,
  encodeParts,
  encodeXml,
  namespaces,
  OfficePackage,
} from '../packages/index.ts'
import { textMarkup } from './cell-markup.ts'
import { columnName } from './sheet-reader.ts'
import type { WorkbookStyle } from './workbook-style.ts'

export interface NewSheet {
  readonly name: string
  readonly rows: readonly (readonly string[])[]
  /** In characters. */
  readonly widths: readonly number[]
  /** The first row names the columns, and stays in sight. */
  readonly hasHeader: boolean
}

const START = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const TYPES = 'application/vnd.openxmlformats-officedocument'

/** As many characters stand beside one another on an upright page. */
const UPRIGHT_WIDTH = 90
/** Beside the height of its letters. */
const LINE_HEIGHT = 1.4

/** Every cell holds a text, also one that looks like a number. */
const sheetMarkup = (
  { rows, widths, hasHeader }: NewSheet,
  { tabColor = '', headerFont = '' }: Partial<WorkbookStyle>,
): string => {
  const [, size = 11] = /<sz val="([\d.]+)"/.exec(headerFont) ?? []
  const headerHeight = Math.ceil(Number(size) * LINE_HEIGHT)
  const lines = rows.map((cells, row) => {
    const style = hasHeader && row === 0 ? ' s="1"' : ''
    const written = cells.map(
      (text, column) =>
        `<c r="${columnName(column + 1)}${row + 1}"${style} t="inlineStr"><is>${textMarkup(text)}</is></c>`,
    )
    const height = hasHeader && row === 0 ? ` ht="${headerHeight}" customHeight="1"` : ''
    return `<row r="${row + 1}"${height}>${written.join('')}</row>`
  })
  const pane = '<pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/>'
  const columns = widths.map(
    (width, column) => `<col min="${column + 1}" max="${column + 1}" width="${width}" customWidth="1"/>`,
  )
  const everything = `A1:${columnName(Math.max(1, widths.length))}${Math.max(1, rows.length)}`
  return [
    `${START}<worksheet xmlns="${namespaces.sheets}">`,
    `<sheetPr>${tabColor}<pageSetUpPr fitToPage="1"/></sheetPr>`,
    `<sheetViews><sheetView workbookViewId="0">${hasHeader ? pane : ''}</sheetView></sheetViews>`,
    '<sheetFormatPr defaultRowHeight="15"/>',
    columns.length > 0 ? `<cols>${columns.join('')}</cols>` : '',
    `<sheetData>${lines.join('')}</sheetData>`,
    // On paper all columns stand beside one another.
    `<pageSetup orientation="${widths.reduce((total, width) => total + width, 0) > UPRIGHT_WIDTH ? 'landscape' : 'portrait'}" fitToHeight="0"/>`,
    // Nobody wants to be told of each number that it is a text.
    `<ignoredErrors><ignoredError sqref="${everything}" numberStoredAsText="1"/></ignoredErrors></worksheet>`,
  ].join('')
}

const stylesMarkup = ({ headerFont, headerFill }: WorkbookStyle): string =>
  [
    `${START}<styleSheet xmlns="${namespaces.sheets}">`,
    `<fonts count="2"><font><sz val="11"/><name val="Calibri"/></font>${headerFont}</fonts>`,
    '<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>',
    `${headerFill}</fills>`,
    '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
    '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>',
    '<cellXfs count="2"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/>',
    '<xf numFmtId="0" fontId="1" fillId="2" borderId="0" xfId="0" applyFont="1" applyFill="1"/></cellXfs>',
    '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>',
  ].join('')

/** Adds a sheet behind the others of a workbook. */
export const addSheet = (
  file: OfficePackage,
  sheet: NewSheet,
  style: Partial<WorkbookStyle> = {},
): string => {
  const main = file.mainPart
  const part = file.freeName((number) => `xl/worksheets/sheet${number}.xml`)
  const id = file.add(part, sheetMarkup(sheet, style), {
    by: main,
    kind: 'worksheet',
    type: `${TYPES}.spreadsheetml.worksheet+xml`,
  })
  const sheets = file.read(main).child('sheets')
  if (!sheets) throw new Error('This workbook is written in a way that no sheet can be added.')
  const numbers = sheets.all('sheet').map((other) => Number(other.attribute('sheetId')) || 0)
  const prefix = sheets.fullName.slice(0, sheets.fullName.indexOf(':') + 1)
  const entry = `<${prefix}sheet xmlns:r="${namespaces.office}" name="${encodeXml(sheet.name)}" sheetId="${Math.max(0, ...numbers) + 1}" r:id="${id}"/>`
  const { source, innerEnd } = sheets
  file.write(main, `${source.slice(0, innerEnd)}${entry}${source.slice(innerEnd)}`)
  return part
}

/** The file of a new workbook. */
export const writeWorkbook = (sheets: readonly NewSheet[], style: WorkbookStyle): Uint8Array => {
  const main = 'xl/workbook.xml'
  const file = new OfficePackage(
    encodeParts({
      '[Content_Types].xml': `${START}<Types xmlns="${namespaces.package}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Override PartName="/${main}" ContentType="${TYPES}.spreadsheetml.sheet.main+xml"/>${coreType}</Types>`,
      '_rels/.rels': `${START}<Relationships xmlns="${namespaces.package}/relationships"><Relationship Id="rId1" Type="${namespaces.office}/officeDocument" Target="${main}"/>${coreRelationship}</Relationships>`,
      'docProps/core.xml': coreProperties,
      [main]: `${START}<workbook xmlns="${namespaces.sheets}"><sheets></sheets></workbook>`,
    }),
  )
  for (const sheet of sheets) addSheet(file, sheet, style)
  const styles = { by: main, kind: 'styles', type: `${TYPES}.spreadsheetml.styles+xml` }
  file.add('xl/styles.xml', stylesMarkup(style), styles)
  const theme = { by: main, kind: 'theme', type: `${TYPES}.theme+xml` }
  if (style.theme) file.add('xl/theme/theme1.xml', style.theme, theme)
  return file.pack()
}
