/** Questions about tables, which the assistant never answers by reading and counting. */
export { analyzeTableTool } from './analyze-table.ts'
