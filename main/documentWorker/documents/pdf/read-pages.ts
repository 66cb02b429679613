import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { DocumentReadResult } from '../../protocol.ts'
import { usualCharacters } from '../usual-characters.ts'

/** Tables of Chinese, Japanese and Korean characters, which the build puts beside the program. */
const characterMaps = fileURLToPath(new URL('./character-maps/', import.meta.url))

/** The library takes the desktop framework's processes for pages, and would fetch the tables from the web. */
class TableReader {
  fetch({ filename }: { readonly filename: string }): Promise<Uint8Array> {
    return readFile(join(characterMaps, filename))
  }
}

/** A page of a scan may carry a stamp or a page number. */
const MIN_CHARS_PER_PAGE = 8

/** The texts of a PDF that others have made. Its lines have a fixed place, so none can grow. */
export const readPages = async (bytes: Uint8Array): Promise<DocumentReadResult> => {
  const { extractText, getDocumentProxy } = await import('unpdf')
  const pdf = await getDocumentProxy(new Uint8Array(bytes), {
    cMapPacked: true,
    BinaryDataFactory: TableReader,
  }).catch((error: Error) => {
    // Nobody can be asked for the password here.
    if (error.name === 'PasswordException') throw new Error('This PDF is protected with a password.')
    throw error
  })
  const { totalPages, text } = await extractText(pdf, { mergePages: false })
  const markdown = usualCharacters(text.map((page) => page.trim()).join('\n\n')).trim()
  return markdown.length < MIN_CHARS_PER_PAGE * totalPages
    ? { markdown: '', tooComplex: false, imageOnly: true }
    : { markdown, tooComplex: true, reason: 'a fixed page layout' }
}
