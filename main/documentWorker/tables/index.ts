/** Exact answers about tables, however long they are. */
export { answerAboutTable } from './answer-about-table.ts'
export { csvToMarkdown } from './matching-rows-csv.ts'
