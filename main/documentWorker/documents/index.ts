/** Documents of people, as Markdown and back. */
import type { DocumentFormat } from '#shared/files'
import type {
  DocumentChange,
  DocumentReadResult,
  DocumentWriteOptions,
  TextReplacement,
} from '../protocol.ts'
import { appendToXlsx, editXlsx, markdownToXlsx, xlsxToMarkdown } from '../workbooks/index.ts'
import { appendToPdf, editPdf, pdfToMarkdown } from './pdf/index.ts'
import { appendToPptx, editPptx, markdownToPptx, pptxToMarkdown } from './slides/index.ts'
import { appendToDocx, docxToMarkdown, editDocx, markdownToDocx } from './word/index.ts'

export { finishPdf, markdownToPage } from './pdf/index.ts'

/** What can be done with documents of one format. */
interface Craft {
  readonly read: (path: string) => Promise<DocumentReadResult>
  readonly write?: (markdown: string, options: DocumentWriteOptions) => Promise<Uint8Array>
  readonly edit?: (path: string, change: TextReplacement) => Promise<DocumentChange>
  readonly append?: (path: string, markdown: string) => Promise<DocumentChange>
}

const crafts: Readonly<Record<DocumentFormat, Craft>> = {
  docx: { read: docxToMarkdown, write: markdownToDocx, edit: editDocx, append: appendToDocx },
  pptx: { read: pptxToMarkdown, write: markdownToPptx, edit: editPptx, append: appendToPptx },
  xlsx: { read: xlsxToMarkdown, write: markdownToXlsx, edit: editXlsx, append: appendToXlsx },
  pdf: { read: pdfToMarkdown, edit: editPdf, append: appendToPdf },
}

const notYet = async (): Promise<never> => {
  throw new Error('Documents of this kind can’t be written yet.')
}

export const documentToMarkdown = (path: string, format: DocumentFormat): Promise<DocumentReadResult> =>
  crafts[format].read(path)

export const markdownToDocument = (
  markdown: string,
  format: DocumentFormat,
  options: DocumentWriteOptions = {},
): Promise<Uint8Array> => (crafts[format].write ?? notYet)(markdown, options)

export const editDocument = (
  path: string,
  format: DocumentFormat,
  change: TextReplacement,
): Promise<DocumentChange> => (crafts[format].edit ?? notYet)(path, change)

export const appendToDocument = (
  path: string,
  format: DocumentFormat,
  markdown: string,
): Promise<DocumentChange> => (crafts[format].append ?? notYet)(path, markdown)
