import { readFile } from 'node:fs/promises'
import { z } from 'zod'
import { decodeText } from '#main/node'
import { readingActs } from '#shared/consent'
import { type DocumentFormat, detectFormat, detectTabularFormat, isImageFilePath } from '#shared/files'
import { firstCharacters } from '#shared/lib'
import { mediaKind } from '#shared/transcripts'
import {
  fileReadView,
  LARGEST_TEXT_FILE,
  registerFileRead,
  SAVED_PREVIEW_CHARS,
  savedContentOf,
} from '../../content/index.ts'
import { documentReadNotice, MAX_DOCUMENT_BYTES, runDocumentJob } from '../../documents/index.ts'
import { count, failed, type ToolAnswer, type ToolContext } from '../../tools/index.ts'
import { resolveSkillFile, statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { lastTableOf } from '../last-table.ts'
import { reading } from '../reading.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { alreadyReadMessage } from './already-read.ts'
import { readImageFile } from './read-image-file.ts'

/** Lines that were read in this run, with the file's version. */
const newReads = () => new Set<string>()

const linesOf = (text: string, offset: number, limit: number): string => {
  const first = Math.max(0, offset - 1)
  return text
    .split('\n')
    .slice(first, limit > 0 ? first + limit : undefined)
    .join('\n')
}

/** A document as Markdown, with what the model has to know of it. */
const readDocument = async (
  context: ToolContext,
  path: string,
  format: DocumentFormat,
): Promise<ToolAnswer> => {
  const result = await runDocumentJob(context, 'read-document', path, format)
  const { notice, hasText } = documentReadNotice(format, path, result)
  if (!hasText) return result.imageOnly ? failed(notice) : notice
  const { markdown } = result
  context.notes.resultSummary = firstCharacters(markdown, SAVED_PREVIEW_CHARS)
  return `${notice}${fileReadView(registerFileRead(savedContentOf(context), context, path, markdown), markdown.length)}`
}

/** Models that see the beginning of a table tend to count in it. */
const noteTable = (context: ToolContext, path: string): string => {
  const format = detectTabularFormat(path)
  if (!format) return ''
  lastTableOf(context).path = path
  return `\n\nNOTE: this is a ${format.toUpperCase()} table and the text above is TRUNCATED. Do not count rows, list values, or total anything from it — call analyze_table (no filePath needed; it reuses this file) for exact figures and for listing matching rows.`
}

const actsOfUserFile = reading<{ filePath: string }>('file', ({ filePath }) => filePath)

export const readUserFile = defineFileTool({
  name: 'read_user_file',
  description: 'Read a text file, document or picture.',
  isGathering: true,
  input: z.object({
    filePath: z.string(),
    offset: count().describe('First line, counted from 1'),
    limit: count().describe('Number of lines'),
  }),
  brings: 'private',
  acts: async (input, files, { skills }) =>
    (await resolveSkillFile(skills, input.filePath))
      ? readingActs({ path: input.filePath })
      : actsOfUserFile(input, files),
  run: async ({ filePath, offset = 0, limit = 0 }, files, context) => {
    const skillFile = await resolveSkillFile(context.skills, filePath)
    const found = skillFile
      ? { path: skillFile, exists: true, usedFuzzy: false, suggestions: [] }
      : await smartResolve(files, filePath, { kind: 'file' })
    if (!found.exists) return notFoundMessage('read_user_file', filePath, found)
    const { path } = found
    if (!skillFile) await files.assertAllowed(path, 'read')

    const content = savedContentOf(context)
    const reads = context.forRun(newReads)
    const status = await statSafe(path)
    // What was changed since is read again.
    const key = [path, offset, limit, status?.mtimeMs, status?.size].join('|')
    if (reads.has(key)) return alreadyReadMessage('read_user_file', content, path)
    reads.add(key)

    if (status?.isDirectory()) return failed(`Error: "${path}" is a directory. Use list_directory instead.`)
    // Reading a device or a pipe may never end.
    if (!status?.isFile()) return failed(`Error: "${path}" is not a file.`)
    const note = fuzzyNote(filePath, found)
    const withNote = (answer: ToolAnswer) => (typeof answer === 'string' ? `${note}${answer}` : answer)
    if (isImageFilePath(path)) return withNote(await readImageFile(context, path))
    const format = detectFormat(path)
    if (format) {
      if (status.size > MAX_DOCUMENT_BYTES)
        return failed(`Error (read_user_file): "${path}" is too large to parse (${status.size} bytes).`)
      return withNote(await readDocument(context, path, format))
    }
    if (mediaKind(path) === 'supported')
      return failed(
        `Error: "${path}" is an audio or video file. Use transcribe_media to read what is said in it.`,
      )
    const refusal = whyNoText(path)
    if (refusal) return refusal
    if (status.size > LARGEST_TEXT_FILE) {
      const tools = detectTabularFormat(path) ? 'analyze_table' : 'search_in_files or run_command'
      return failed(`Error: File is too large to read (${status.size} bytes). Use ${tools} to inspect it.`)
    }

    const whole = decodeText(await readFile(path, { signal: context.signal }))
    if (whole === null) return failed(`Error: "${path}" is not a text file.`)
    const isPartial = offset > 0 || limit > 0
    const text = isPartial ? linesOf(whole, offset, limit) : whole
    if (!text)
      return `${note}(${isPartial ? 'Those lines of' : 'File'} "${path}" ${isPartial ? 'are' : 'is'} empty.)`
    // People read the text itself, not how the model finds the rest of it.
    context.notes.resultSummary = firstCharacters(text, SAVED_PREVIEW_CHARS)
    return `${note}${fileReadView(registerFileRead(content, context, path, text), text.length, isPartial)}${noteTable(context, path)}`
  },
})
