/** Documents of the person, as Markdown for the model. */
export { MAX_DOCUMENT_BYTES, runDocumentJob } from './run-document-job.ts'
export { documentReadNotice } from './texts.ts'
