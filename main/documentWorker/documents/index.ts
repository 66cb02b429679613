/** Documents of people, as Markdown and back. */
import type { DocumentFormat } from '#shared/files'
import type { DocumentReadResult } from '../protocol.ts'
import { xlsxToMarkdown } from '../workbooks/index.ts'
import { pdfToMarkdown } from './pdf/read-pdf.ts'

type Reader = (path: string) => Promise<DocumentReadResult>

const readers: Readonly<Partial<Record<DocumentFormat, Reader>>> = {
  pdf: pdfToMarkdown,
  xlsx: xlsxToMarkdown,
}

export const documentToMarkdown: (path: string, format: DocumentFormat) => Promise<DocumentReadResult> = (
  path,
  format,
) => {
  const read = readers[format]
  if (!read) throw new Error('Documents of this kind can’t be read yet.')
  return read(path)
}
