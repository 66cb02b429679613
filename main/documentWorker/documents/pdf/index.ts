/** PDF documents. Those that were made here keep their text with them, and can be changed. */
import { readFile } from 'node:fs/promises'
import type { DocumentChange, DocumentReadResult, TextReplacement } from '../../protocol.ts'
import { findTextIn } from '../editing/index.ts'
import { type KeptText, keepText, keptText } from './kept-text.ts'
import { markdownToPage as pageOf } from './markdown-to-page.ts'
import { readPages } from './read-pages.ts'

export const pdfToMarkdown = async (path: string): Promise<DocumentReadResult> => {
  const bytes = await readFile(path)
  const own = keptText(bytes)
  return own ? { markdown: own.markdown, tooComplex: false } : readPages(bytes)
}

export const markdownToPage = async (markdown: string, title?: string): Promise<string> =>
  pageOf(markdown, title)

export const finishPdf = async (printed: Uint8Array, text: KeptText): Promise<Uint8Array> =>
  keepText(printed, text)

const changeText = async (
  path: string,
  change: (markdown: string) => { readonly count: number; readonly markdown?: string },
): Promise<DocumentChange> => {
  const bytes = await readFile(path)
  const own = keptText(bytes)
  if (!own) {
    const { reason, imageOnly } = await readPages(bytes)
    return { outcome: 'refused', ...(reason && { reason }), ...(imageOnly && { imageOnly }) }
  }
  const { count, markdown } = change(own.markdown)
  if (markdown === undefined) return { outcome: 'not-found', count }
  return { outcome: 'changed', count, markdown, ...(own.title && { title: own.title }) }
}

export const editPdf = (path: string, { find, replace, isEvery }: TextReplacement): Promise<DocumentChange> =>
  changeText(path, (markdown) => {
    const found = findTextIn(markdown, find)
    if (found.length === 0 || (found.length > 1 && !isEvery)) return { count: found.length }
    let [text, at] = ['', 0]
    for (const { start, end } of found) {
      text += markdown.slice(at, start) + replace
      at = end
    }
    return { count: found.length, markdown: text + markdown.slice(at) }
  })

export const appendToPdf = (path: string, addition: string): Promise<DocumentChange> =>
  changeText(path, (markdown) => ({ count: 1, markdown: `${markdown}\n\n${addition}`.trim() }))
