import type { DocumentJob, DocumentJobs } from '#main/documentWorker'
import type { ToolContext } from '../tools/index.ts'

/** A larger document takes too long to open. */
export const MAX_DOCUMENT_BYTES = 50 * 1024 * 1024

/**
 * Has the documents' process do something. A file that is too much for it costs only this call, which then fails
 * with a text for the model.
 */
export const runDocumentJob = async <Name extends keyof DocumentJobs>(
  { callHost }: Pick<ToolContext, 'callHost'>,
  name: Name,
  ...args: Parameters<DocumentJobs[Name]>
): Promise<ReturnType<DocumentJobs[Name]>> => {
  const result = await callHost('run-document-job', { name, args } as unknown as DocumentJob)
  return result as ReturnType<DocumentJobs[Name]>
}
