import type { DocumentReadResult } from '../../protocol.ts'
import { usualCharacters } from '../usual-characters.ts'

/** A page of a scan may carry a stamp or a page number. */
const MIN_CHARS_PER_PAGE = 8

/** The texts of a PDF that others have made. Its lines have a fixed place, so none can grow. */
export const readPages = async (bytes: Uint8Array): Promise<DocumentReadResult> => {
  const { extractText, getDocumentProxy } = await import('unpdf')
  const pdf = await getDocumentProxy(new Uint8Array(bytes))
  const { totalPages, text } = await extractText(pdf, { mergePages: false })
  const markdown = usualCharacters(text.map((page) => page.trim()).join('\n\n')).trim()
  return markdown.length < MIN_CHARS_PER_PAGE * totalPages
    ? { markdown: '', tooComplex: false, imageOnly: true }
    : { markdown, tooComplex: true, reason: 'a fixed page layout' }
}
