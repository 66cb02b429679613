/**
 * Documents of the person, as Markdown for the model.
 *
 * For others:
 * - `runDocumentJob`: reading and making documents, tables and pictures
 */

export { MAX_DOCUMENT_BYTES, runDocumentJob } from './run-document-job.ts'
export { documentEditRefusal, documentReadNotice } from './texts.ts'
export { bytesOfChange, createDocument, documentText } from './write-documents.ts'
