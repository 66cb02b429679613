/** Excel workbooks. */
export { appendToXlsx, editXlsx } from './editing/edit-xlsx.ts'
export { markdownToXlsx } from './markdown-to-xlsx.ts'
export { readSheet } from './sheet-reader.ts'
export { firstSheetOf, openWorkbook } from './workbook.ts'
export { xlsxToMarkdown } from './xlsx-to-markdown.ts'
