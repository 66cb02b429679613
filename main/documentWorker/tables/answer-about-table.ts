import type { TabularFormat } from '#shared/files'
import { firstCharacters } from '#shared/lib'
import { LONGEST_TEXT } from '../longest-text.ts'
import type { TableAnswer, TableQuestion } from '../protocol.ts'
import { analyzeTable, isAnalysisError } from './analyze-table.ts'
import { applyFilter } from './filter.ts'
import { PARTIAL_LISTING_MARKER, requestedColumns } from './listing.ts'
import { loadTable } from './load-table.ts'
import { matchingRowsCsv } from './matching-rows-csv.ts'

/** Only a file that is no real table has an answer that is longer. */
const LONGEST_ANSWER = 200_000

/** Reads a table and answers a question about it; with the matching rows themselves where somebody may want them. */
export const answerAboutTable = async (
  path: string,
  format: TabularFormat,
  { sheet, ...question }: TableQuestion,
): Promise<TableAnswer> => {
  const table = await loadTable(path, format, sheet)
  const size = { rows: table.rows.length, columns: table.columns.length }
  if (size.columns === 0) {
    const { sheetName, otherSheets = [] } = table
    const others = otherSheets.join(', ')
    const text = others ? `The sheet "${sheetName}" is empty. Name another one in \`sheet\`: ${others}.` : ''
    return { ...size, text, isError: true, isPartial: false }
  }
  const text = firstCharacters(analyzeTable(table, question), LONGEST_ANSWER)
  const answer = {
    ...size,
    text,
    isError: isAnalysisError(text),
    isPartial: text.includes(`\n${PARTIAL_LISTING_MARKER}`),
  }
  if (question.operation !== 'rows' || answer.isError) return answer
  const outcome = question.filter ? applyFilter(table, question.filter) : table
  if ('error' in outcome) return answer
  const csv = matchingRowsCsv(table, outcome.rows)
  const count = outcome.rows.length
  if (csv.length > LONGEST_TEXT) return { ...answer, matching: { count, csv: null } }
  const { columns, offset = 0, limit } = question
  const { requested } = requestedColumns(table.columns, columns)
  // An offset alone asks for the next page of a listing that had no room for all rows.
  const rows = limit ? outcome.rows.slice(offset, offset + limit) : outcome.rows
  const isChoice = requested.length > 0 || rows.length < count
  const chosenCsv = isChoice && matchingRowsCsv(table, rows, requested)
  return { ...answer, matching: { count, csv, ...(chosenCsv && { chosenCsv }) } }
}
