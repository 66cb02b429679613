import { basename } from 'node:path'
import { z } from 'zod'
import type { TableAnswer } from '#main/documentWorker'
import { createLogger } from '#main/node'
import { detectTabularFormat } from '#shared/files'
import {
  labelOfRows,
  pendingTableOf,
  savedContentOf,
  TOOL_RESULT_CAP,
  wholeListingsOf,
} from '../content/index.ts'
import { MAX_DOCUMENT_BYTES, runDocumentJob } from '../documents/index.ts'
import {
  defineFileTool,
  fuzzyNote,
  lastTableOf,
  notFoundMessage,
  reading,
  smartResolve,
  statSafe,
} from '../files/index.ts'
import { count, failed, type ToolContext } from '../tools/index.ts'

const logger = createLogger('[DesktopToolsService]:')

/** The largest table in plain text, in bytes. */
const MAX_TABULAR_BYTES = 100_000_000

const operations = [
  'schema',
  'distinct',
  'count',
  'sum',
  'avg',
  'min',
  'max',
  'group_by',
  'top_n',
  'rows',
] as const

/** How models also write the operators of a filter. */
const operatorNames: Readonly<Record<string, string>> = {
  '=': 'eq',
  '==': 'eq',
  equals: 'eq',
  is: 'eq',
  '!=': 'ne',
  '<>': 'ne',
  not_equals: 'ne',
  '>': 'gt',
  greater_than: 'gt',
  above: 'gt',
  '>=': 'gte',
  '<': 'lt',
  less_than: 'lt',
  below: 'lt',
  '<=': 'lte',
}

const operators = [
  'eq',
  'ne',
  'contains',
  'not_contains',
  'gt',
  'gte',
  'lt',
  'lte',
  'empty',
  'not_empty',
] as const

const operatorOf = (given: string | undefined): string => {
  const name = given?.trim().toLowerCase().replace(/\s+/g, '_') || 'eq'
  return operatorNames[name] ?? name
}

/** As much of an answer stands around the rows in it: where they come from, and what to do with them. */
const AROUND_ROWS = 1400
const LEAST_FOR_ROWS = 600

/** Models also write a number, or a list of names. */
const text = (description: string) =>
  z
    .preprocess((value) => (value === undefined ? value : `${value}`), z.string().optional())
    .describe(description)

/**
 * Notes are for the model. In an answer, a report or a letter they would only disturb. They begin a line, which no
 * cell of the table does.
 */
const withoutNotes = (text: string): string =>
  text
    .replace(/^<!--.*?-->/gms, '')
    .replace(/^Every matching record is listed above, .*$/m, '')
    .replace(/^SHOWING ROWS (\d+)-(\d+) OF (\d+)\..*$/m, '$1–$2 / $3')
    .replace(/^(\d+ column\(s\) omitted to fit: .*)\. (?:Every matching row|Rerun) .*$/m, '$1.')
    .trim()

/** Keeps the answer to a question about a table, and names the ids under which the model finds the rest. */
const keepAnswer = (
  context: ToolContext,
  path: string,
  operation: string,
  { text, isPartial, matching }: TableAnswer,
): string => {
  const content = savedContentOf(context)
  const label = `Table analysis: ${basename(path)} (${operation})`
  const item = content.registerContent(context, {
    kind: 'observed',
    label,
    text: withoutNotes(text),
  })
  if (matching?.csv) wholeListingsOf(context).set(item.text, matching.chosenCsv ?? matching.csv)
  const { id } = item
  if (operation !== 'rows' && operation !== 'top_n') return `Saved as ${id}.`

  // Nobody needs to see a table without rows.
  pendingTableOf(context).item = matching?.count === 0 ? undefined : item
  context.notes.produced = item
  if (operation === 'top_n')
    return `Saved as ${id}. This ranked table IS the answer — pass ${id} as contentRef to respond_to_user to show it, and do not run another query to re-derive what it already lists.`
  if (!matching) return `Saved as ${id}.`
  if (matching.csv === null)
    return `Saved as ${id} (the table above). All ${matching.count} matching rows together are too many to be saved: narrow the filter.`
  const csv = content.registerContent(context, {
    kind: 'observed',
    label: labelOfRows(label),
    text: matching.csv,
  })
  const use = isPartial
    ? `; since not every row fitted above, also offer to save ${csv.id} with write_user_file under a .csv name.`
    : `. Use ${csv.id} only if the user asks for a file.`
  return `Saved as ${id} (the table above) and ${csv.id} (all ${matching.count} matching row(s), every column, as CSV). Pass ${id} as contentRef to respond_to_user to show the table with your reply${use}`
}

export const analyzeTableTool = defineFileTool({
  name: 'analyze_table',
  description:
    'Compute an EXACT answer over a CSV, TSV, or Excel file — distinct values, row counts, sums, averages, min/max, group-by totals — or LIST the rows that match a condition. ALWAYS use this instead of read_user_file for ANY question about a table: counting, "how many", "distinct/unique values", totals, comparisons, AND "which ones" / "show me" / "what are the details". Reading the file and working it out yourself gives wrong answers, because a large table is truncated before you see it. Start with operation="schema" to see the columns, then run the operation you need. Restrict to matching rows with filterColumn / filterOperator / filterValue. To show the user the actual records, use operation="rows" with that filter — it lists EVERY matching row. For "above/below the average", filter with gt/lt and filterValue="avg" — that resolves against the column itself, so you do NOT need to compute the average first.',
  isGathering: true,
  input: z.object({
    filePath: text(
      'Path to the .csv, .tsv, or Excel file (absolute, relative, or ~). Omit to reuse the table you last opened this run.',
    ),
    operation: text(
      'schema (default: columns + distinct counts) | distinct | count | rows (list the matching records) | sum | avg | min | max | group_by | top_n',
    ),
    column: text(
      'Required for everything except schema, count and rows, named exactly as operation="schema" listed it. For top_n/sum/avg/min/max: the NUMERIC column to rank or aggregate by. For group_by/distinct: the column to group on — pick one with FEW distinct values, never an id or a measurement.',
    ),
    valueColumn: text(
      'For group_by ONLY: the numeric column to total per group. Ignored by every other operation — to rank by a number, put it in `column`, not here.',
    ),
    filterColumn: text('Restrict to rows where this column matches'),
    filterOperator: text(
      'eq | ne | contains | not_contains | gt | gte | lt | lte | empty | not_empty (default eq). Text comparisons ignore case.',
    ),
    filterValue: text(
      'Value to compare against. With gt/gte/lt/lte this may also be "avg" or "median", resolved against the filtered column — so "above average" is filterOperator="gt", filterValue="avg".',
    ),
    sheet: text('Excel sheet name (defaults to the first sheet)'),
    limit: count().describe('For top_n, how many rows to return (max 25)'),
    columns: text(
      'For rows and top_n, a comma-separated list of columns to SHOW, named exactly as operation="schema" listed them (e.g. "col_one,col_two"); a top_n always leads with the column it ranked by. Omit to show as many as fit.',
    ),
    offset: count().describe(
      'For rows, the 0-based first matching row to list, for paging past a long result',
    ),
  }),
  brings: 'private',
  acts: reading('file', ({ filePath }) => filePath),
  run: async (input, files, context) => {
    const lastTable = lastTableOf(context)
    const asked = input.filePath?.trim() || lastTable.path
    if (!asked)
      return failed(
        'Error (analyze_table): no filePath given and no table has been opened yet this run. Pass the full path to the .csv/.tsv/Excel file.',
      )
    const found = await smartResolve(files, asked, { kind: 'file' })
    // Models go on with the bare name of a table that they have opened by its path.
    const isLast = !found.exists && lastTable.path !== undefined && basename(lastTable.path) === asked
    if (!found.exists && !isLast) return notFoundMessage('analyze_table', asked, found)
    const path = isLast && lastTable.path ? lastTable.path : found.path
    await files.assertAllowed(path, 'read')
    const format = detectTabularFormat(path)
    const status = await statSafe(path)
    if (!format || !status?.isFile())
      return failed(
        `Error (analyze_table): "${path}" is not a table. This tool reads .csv, .tsv, and Excel files; use read_user_file for anything else.`,
      )
    if (status.size > (format === 'xlsx' ? MAX_DOCUMENT_BYTES : MAX_TABULAR_BYTES))
      return failed(`Error (analyze_table): "${path}" is too large to analyze (${status.size} bytes).`)
    lastTable.path = path

    const operation = input.operation?.trim().toLowerCase() || 'schema'
    if (!operations.some((name) => name === operation))
      return failed(
        `Error (analyze_table): unknown operation "${input.operation}". Use one of: ${operations.join(', ')}.`,
      )
    const { column, valueColumn, filterColumn = '', filterValue: value, ...others } = input
    const operator = operatorOf(input.filterOperator)
    if (filterColumn.trim() && !operators.some((name) => name === operator))
      return failed(
        `Error (analyze_table): unknown filterOperator "${input.filterOperator}". Use one of: ${operators.join(', ')}.`,
      )
    const answer = await runDocumentJob(context, 'answer-about-table', path, format, {
      operation,
      column,
      valueColumn,
      ...(filterColumn.trim() && {
        filter: { column: filterColumn, operator, value },
      }),
      sheet: others.sheet,
      limit: others.limit,
      columns: others.columns,
      offset: others.offset,
      maxResultChars: Math.max(LEAST_FOR_ROWS, TOOL_RESULT_CAP - AROUND_ROWS - path.length),
    })
    if (answer.columns === 0)
      return failed(`Error (analyze_table): "${path}" has no readable rows. ${answer.text}`.trimEnd())
    const head = `${fuzzyNote(asked, found)}${path}\n${answer.text}`
    logger.debug(`analyze_table ${operation} (${answer.rows} rows, ${answer.columns} cols)`)
    if (answer.isError) {
      pendingTableOf(context).item = undefined
      return `${head}\n\nNothing was saved. Fix the arguments above and call analyze_table again.`
    }
    return `${head}\n\n${keepAnswer(context, path, operation, answer)}`
  },
})
