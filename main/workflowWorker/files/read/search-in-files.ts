import { readFile } from 'node:fs/promises'
import { z } from 'zod'
import { decodeText } from '#main/node'
import { type DocumentFormat, detectFormat } from '#shared/files'
import { LARGEST_TEXT_FILE } from '../../content/index.ts'
import { MAX_DOCUMENT_BYTES, runDocumentJob } from '../../documents/index.ts'
import { count, failed, flag, type ToolContext } from '../../tools/index.ts'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { reading } from '../reading.ts'
import { notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { globMatcher } from './glob.ts'
import { LineSearch } from './line-search.ts'
import { type SearchedText, textOfFile } from './text-of-file.ts'
import { cutNote, searchDirectory, type Walk } from './walk.ts'

const USUAL_RESULTS = 50
const MAX_SEARCH_RESULTS = 200
const MAX_SCANNED_FILES = 2000
const SEARCH_DEPTH = 6

/** Documents take longer to open than texts: all of them in one search as long. */
const DOCUMENTS_LIMIT_MS = 60_000

/** Reads files for one search. */
class TextReader {
  readonly #context: ToolContext
  readonly #walk: Walk
  #documentsMs = 0

  constructor(context: ToolContext, walk: Walk) {
    this.#context = context
    this.#walk = walk
  }

  /** Nothing for a file that is too large or can't be read. */
  async read(path: string): Promise<string> {
    const { signal } = this.#context
    const format = detectFormat(path)
    const size = (await statSafe(path))?.size ?? 0
    if (format) return size > MAX_DOCUMENT_BYTES ? '' : this.#readDocument(path, format)
    if (size > LARGEST_TEXT_FILE || whyNoText(path)) return ''
    const bytes = await readFile(path, { signal }).catch(() => null)
    return (bytes && decodeText(bytes)) ?? ''
  }

  async #readDocument(path: string, format: DocumentFormat): Promise<string> {
    if (this.#documentsMs > DOCUMENTS_LIMIT_MS) {
      this.#walk.isCut = true
      return ''
    }
    const start = performance.now()
    const result = await runDocumentJob(this.#context, 'read-document', path, format).catch(() => null)
    this.#documentsMs += performance.now() - start
    return result?.markdown ?? ''
  }
}

/** The texts of a folder. Files that are too large or can't be read count as looked at. */
async function* textsIn(
  walk: Walk,
  folder: string,
  isAsked: (name: string) => boolean,
  reader: TextReader,
): AsyncGenerator<SearchedText> {
  let scanned = 0
  for await (const { path, name, isDir } of searchDirectory(walk, folder, SEARCH_DEPTH)) {
    if (isDir || !isAsked(name)) continue
    if (++scanned > MAX_SCANNED_FILES) {
      walk.isCut = true
      return
    }
    yield { path, text: await reader.read(path), firstLine: 1 }
  }
}

async function* textOfDocument(path: string, reader: TextReader): AsyncGenerator<SearchedText> {
  yield { path, text: await reader.read(path), firstLine: 1 }
}

export const searchInFiles = defineFileTool({
  name: 'search_in_files',
  isGathering: true,
  input: z.object({
    pattern: z.string(),
    directory: z.string().optional().describe('Folder or one file; the working folder when left out'),
    glob: z.string().optional().describe('File names to search, such as *.md'),
    maxResults: count(),
    isRegex: flag(),
  }),
  brings: 'private',
  acts: reading('directory', ({ directory }) => directory),
  run: async ({ pattern, directory, glob, maxResults, isRegex = false }, files, context) => {
    const { signal } = context
    if (!pattern.trim()) return failed('Error: A search pattern is required.')
    const asked = directory?.trim() || files.paths.getDefaultCwd(files.scope)
    const found = await smartResolve(files, asked, { kind: 'directory' })
    if (!found.exists) return notFoundMessage('search_in_files', asked, found)
    const { path } = found
    await files.assertAllowed(path, 'read')

    const limit = Math.min(maxResults || USUAL_RESULTS, MAX_SEARCH_RESULTS)
    let search: LineSearch
    try {
      search = new LineSearch(pattern, isRegex)
    } catch {
      return failed(`Error: Invalid regular expression "${pattern}".`)
    }
    const isOneFile = (await statSafe(path))?.isFile()
    const isDocument = isOneFile && detectFormat(path) !== undefined
    const refusal = isOneFile && !isDocument ? whyNoText(path) : null
    if (refusal) return refusal
    const walk: Walk = { files, signal }
    const reader = new TextReader(context, walk)
    const texts = isOneFile
      ? isDocument
        ? textOfDocument(path, reader)
        : textOfFile(path, signal)
      : textsIn(walk, path, globMatcher(glob?.trim() || '*'), reader)
    const scanned = new Set<string>()
    const matches: string[] = []
    for await (const { path: file, text, firstLine } of texts) {
      signal.throwIfAborted()
      scanned.add(file)
      const lines = search.find(text, limit - matches.length)
      matches.push(...lines.map(([line, shown]) => `${file}:${firstLine + line - 1}: ${shown}`))
      if (matches.length >= limit) break
    }
    if (matches.length === 0)
      return `No matches for "${pattern}" in files under ${path} (scanned ${scanned.size} files).${cutNote(walk)}`
    const more = matches.length >= limit ? '\n(Only the first ones; there may be more.)' : cutNote(walk)
    return `Found ${matches.length} match(es) for "${pattern}":\n${matches.join('\n')}${more}`
  },
})
