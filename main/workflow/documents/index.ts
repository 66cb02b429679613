/** The processes in which documents, tables and pictures are read and made. */
export { DocumentProcesses } from './document-processes.ts'
export { printPage } from './print-page.ts'
