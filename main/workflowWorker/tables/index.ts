/** Questions about tables, which the assistant never answers by reading and counting. */
export { analyzeTable } from './analyze-table.ts'
