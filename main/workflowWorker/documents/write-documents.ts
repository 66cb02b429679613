import type { DocumentChange } from '#main/documentWorker'
import type { DocumentFormat } from '#shared/files'
import { rowsBehind } from '../content/index.ts'
import type { ToolContext } from '../tools/index.ts'
import { runDocumentJob } from './run-document-job.ts'
import { resolveDocumentTemplate } from './templates.ts'

/** A PDF is what the browser prints, which has the characters of every language. */
const printDocument = async (context: ToolContext, markdown: string, title?: string): Promise<Uint8Array> => {
  const page = await runDocumentJob(context, 'write-page', markdown, title)
  const printed = await context.callHost('print-page', page)
  return runDocumentJob(context, 'finish-pdf', printed, { markdown, ...(title && { title }) })
}

/** A table alone doesn't tell what it shows. A letter or a report of the model begins as it should. */
const withHeading = (text: string, title: string | undefined): string =>
  title && /^\s*\|/.test(text) ? `# ${title}\n\n${text}` : text

/** Saved content as a document takes it in: rows that were found in a table become one there. */
export const documentText = async (
  context: ToolContext,
  format: DocumentFormat,
  content: string,
): Promise<string> => {
  const rows = rowsBehind(context, content)
  return rows ? runDocumentJob(context, 'csv-to-markdown', rows, format) : content
}

/** A new document, in the look of the person's template. */
export const createDocument = async (
  context: ToolContext,
  format: DocumentFormat,
  content: string,
  title?: string,
): Promise<Uint8Array> => {
  const text = await documentText(context, format, content)
  const markdown = format === 'xlsx' ? text : withHeading(text, title)
  if (format === 'pdf') return printDocument(context, markdown, title)
  const template = await resolveDocumentTemplate(format, context.settings.documentTemplates)
  return runDocumentJob(context, 'write-document', markdown, format, { template, ...(title && { title }) })
}

/** The bytes of a document as it is after a change. */
export const bytesOfChange = async (
  context: ToolContext,
  { bytes, markdown, title }: Extract<DocumentChange, { outcome: 'changed' }>,
): Promise<Uint8Array> => bytes ?? printDocument(context, markdown, title)
