import { firstCharacters } from '#shared/lib'
import { parseMarkdown } from '../documents/markdown/index.ts'
import type { DocumentWriteOptions } from '../protocol.ts'
import { type NewSheet, writeWorkbook } from './new-workbook.ts'
import { builtInStyle, styleOfTemplate } from './workbook-style.ts'

const LONGEST_SHEET_NAME = 31
const TEXT_WIDTH = 80

const sheetName = (wanted: string, otherwise: string): string => {
  const name = wanted.replace(/[\\/?*[\]:]/g, ' ').replace(/^[\s']+|[\s']+$/g, '')
  return firstCharacters(name || otherwise, LONGEST_SHEET_NAME)
}

/** Models emphasise totals and break lines, of which a workbook would only show the signs. */
export const cellText = (text: string): string =>
  text.replace(/^\*\*([^*]+)\*\*$/, '$1').replace(/<br\s?\/?>/g, '\n')

export const sheetOfTable = (
  { headers, rows }: { readonly headers: readonly string[]; readonly rows: readonly (readonly string[])[] },
  name: string,
): NewSheet => {
  const all = [headers, ...rows].map((row) => headers.map((_, column) => cellText(row[column] ?? '')))
  const widths = headers.map((_, column) => {
    const longest = all.reduce((length, row) => Math.max(length, row[column]?.length ?? 0), 0)
    return Math.min(60, Math.max(10, longest + 2))
  })
  return { name, rows: all, widths, hasHeader: true }
}

const sheetsOf = (markdown: string, title: string): NewSheet[] => {
  const tables = parseMarkdown(markdown).filter((block) => block.type === 'table')
  if (tables.length > 0)
    return tables.map((table, index) =>
      sheetOfTable(table, sheetName(tables.length === 1 ? title : '', `Sheet${index + 1}`)),
    )
  const lines = markdown.split(/\r\n?|\n/).map((line) => line.trim())
  const filled = lines.filter(Boolean)
  const rows = (filled.length > 0 ? filled : ['']).map((line) => [line])
  return [{ name: sheetName(title, 'Sheet1'), rows, widths: [TEXT_WIDTH], hasHeader: false }]
}

/** A workbook with a sheet for each table; without any, one with a row for each line. */
export const markdownToXlsx = async (
  markdown: string,
  { title = '', template }: DocumentWriteOptions,
): Promise<Uint8Array> => {
  const path = template?.userFilePath
  return writeWorkbook(sheetsOf(markdown, title), path ? await styleOfTemplate(path) : builtInStyle)
}
