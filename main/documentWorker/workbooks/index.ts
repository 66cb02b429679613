/** Excel workbooks. */
export { readSheet } from './sheet-reader.ts'
export { openWorkbook } from './workbook.ts'
export { xlsxToMarkdown } from './xlsx-to-markdown.ts'
