import { readFile } from 'node:fs/promises'
import type { DocumentReadResult } from '../../protocol.ts'
import { usualCharacters } from '../usual-characters.ts'

/** A page of a scan may carry a stamp or a page number. */
const MIN_CHARS_PER_PAGE = 8

export const pdfToMarkdown = async (path: string): Promise<DocumentReadResult> => {
  const { extractText, getDocumentProxy } = await import('unpdf')
  const pdf = await getDocumentProxy(new Uint8Array(await readFile(path)))
  const { totalPages, text } = await extractText(pdf, { mergePages: false })
  const markdown = usualCharacters(text.map((page) => page.trim()).join('\n\n')).trim()
  const isImageOnly = markdown.length < MIN_CHARS_PER_PAGE * totalPages
  return isImageOnly
    ? { markdown: '', tooComplex: false, imageOnly: true }
    : { markdown, tooComplex: true, reason: 'a fixed page layout' }
}
