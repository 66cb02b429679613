/** Documents of the person, as Markdown for the model. */
export { runDocumentJob } from './run-document-job.ts'
export { documentReadNotice } from './texts.ts'
