/** Documents of people, as Markdown and back. */
import type { DocumentFormat } from '#shared/files'
import { firstCharacters } from '#shared/lib'
import { LONGEST_TEXT } from '../longest-text.ts'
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
  readonly edit: (path: string, change: TextReplacement) => Promise<DocumentChange>
  readonly append: (path: string, markdown: string) => Promise<DocumentChange>
}

const crafts: Readonly<Record<DocumentFormat, Craft>> = {
  docx: { read: docxToMarkdown, edit: editDocx, append: appendToDocx },
  pptx: { read: pptxToMarkdown, edit: editPptx, append: appendToPptx },
  xlsx: { read: xlsxToMarkdown, edit: editXlsx, append: appendToXlsx },
  pdf: { read: pdfToMarkdown, edit: editPdf, append: appendToPdf },
}

/** A PDF is printed, for which `markdownToPage` makes the page. */
const writers = { docx: markdownToDocx, pptx: markdownToPptx, xlsx: markdownToXlsx }

/** A small file can unpack to a text of hundreds of megabytes. */
const cut = <Result extends { readonly markdown: string }>(result: Result): Result => ({
  ...result,
  markdown: firstCharacters(result.markdown, LONGEST_TEXT),
})

/** Without its bytes a document is made anew from its text, which has to be whole then. */
const cutChange = (change: DocumentChange): DocumentChange =>
  change.outcome === 'changed' && change.bytes ? cut(change) : change

export const documentToMarkdown = async (path: string, format: DocumentFormat): Promise<DocumentReadResult> =>
  cut(await crafts[format].read(path))

export const markdownToDocument = (
  markdown: string,
  format: keyof typeof writers,
  options: DocumentWriteOptions = {},
): Promise<Uint8Array> => writers[format](markdown, options)

export const editDocument = async (
  path: string,
  format: DocumentFormat,
  change: TextReplacement,
): Promise<DocumentChange> => cutChange(await crafts[format].edit(path, change))

export const appendToDocument = async (
  path: string,
  format: DocumentFormat,
  markdown: string,
): Promise<DocumentChange> => cutChange(await crafts[format].append(path, markdown))
