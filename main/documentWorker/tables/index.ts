/**
 * Exact answers about tables, however long they are.
 *
 * Nothing in a file says which of its lines are rows. `load-table.ts` reads its records, and `table.ts` sorts them: the
 * names of the columns (`header.ts`), rows, totals and notes (`totals.ts`). What can be read in two ways goes with the
 * table, and `doubts.ts` tells of it in the answer, which then isn't called exact.
 */

export { answerAboutTable } from './answer-about-table.ts'
export { csvToMarkdown } from './matching-rows-csv.ts'
