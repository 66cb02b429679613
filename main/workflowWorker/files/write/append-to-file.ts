import { createReadStream } from 'node:fs'
import { mkdir, open } from 'node:fs/promises'
import { dirname } from 'node:path'
import { z } from 'zod'
import { makingActs } from '#shared/consent'
import { type DocumentFormat, detectFormat, fileExtension, formatLabel } from '#shared/files'
import { savedContentOf } from '../../content/index.ts'
import { createDocument, documentText, runDocumentJob } from '../../documents/index.ts'
import { failed, type ToolAnswer, type ToolContext } from '../../tools/index.ts'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { writingBehind } from '../reading.ts'
import { fuzzyNote, smartResolve, smartResolveParent } from '../smart-resolve.ts'
import { changeDocument } from './change-document.ts'
import { factsOfChange } from './changed-table.ts'
import { lineBreaksOf } from './line-breaks.ts'
import { withShownText } from './shown-text.ts'
import { createFile } from './whole-files.ts'

const SEEN_BYTES = 4096

/** The first and the last bytes of a file; none of one that can't be read. */
const edgesOf = async (path: string): Promise<{ head: Buffer; tail: Buffer }> => {
  const status = await statSafe(path)
  const length = Math.min(SEEN_BYTES, status?.size ?? 0)
  const [head, tail] = [Buffer.alloc(length), Buffer.alloc(length)]
  const file = status?.isFile() ? await open(path).catch(() => null) : null
  if (!file) return { head: Buffer.alloc(0), tail: Buffer.alloc(0) }
  try {
    await file.read(head, 0, length, 0)
    await file.read(tail, 0, length, (status?.size ?? 0) - length)
    return { head, tail }
  } finally {
    await file.close()
  }
}

const breaksAt = (text: string, edge: RegExp): number => edge.exec(text)?.[0].length ?? 0

/** The line breaks between what is there and what is added: an empty line between paragraphs of Markdown. */
const appendSeparator = (path: string, end: string, text: string): string => {
  if (!end.trim()) return ''
  const wanted = ['md', 'markdown'].includes(fileExtension(path)) ? 2 : 1
  const there = breaksAt(end.replaceAll('\r', ''), /\n*$/) + breaksAt(text, /^\n*/)
  return '\n'.repeat(Math.max(0, wanted - there))
}

export const appendToFile = defineFileTool({
  name: 'append_to_file',
  isDoneOnce: true,
  input: z.object({
    filePath: z.string(),
    content: z.string().optional().describe('The text; else saved content is added'),
    contentRef: z.string().optional().describe('Id of saved content, such as s1'),
  }),
  brings: 'nothing',
  acts: async ({ filePath, content: given, contentRef }, files, context) => {
    const found = await smartResolve(files, filePath, { kind: 'file', isExact: true })
    const { path } = found.exists ? found : await smartResolveParent(files, filePath)
    await files.assertAllowed(path, 'write')
    const text = savedContentOf(context).resolveStoredContent(context, given, contentRef)
    const facts = await factsOfChange(files, path, context, (before) => `${before}${text.content}`)
    // A document is written anew, perhaps without some of its looks.
    const acts = makingActs(facts, text.content, !detectFormat(path))
    return withShownText([...acts, ...(await writingBehind(files, path, context))], text)
  },
  run: async ({ filePath, content: given, contentRef }, files, context) => {
    const found = await smartResolve(files, filePath, { kind: 'file', isExact: true })
    const target = found.exists ? found : await smartResolveParent(files, filePath)
    const { path } = target
    await files.assertAllowed(path, 'write')
    const format = detectFormat(path)
    const refusal = format ? null : whyNoText(path)
    if (refusal) return refusal
    const { content } = savedContentOf(context).resolveStoredContent(context, given, contentRef)
    if (!content) return failed('Error: No content available to append.')

    const answer = format
      ? await addToDocument(context, path, format, content)
      : await addToText(context, path, content)
    return typeof answer === 'string' ? `${fuzzyNote(filePath, target)}${answer}` : answer
  },
})

const addToDocument = async (
  context: ToolContext,
  path: string,
  format: DocumentFormat,
  content: string,
): Promise<ToolAnswer> => {
  const label = formatLabel(format)
  if (await statSafe(path))
    return changeDocument(context, {
      path,
      format,
      tool: 'append_to_file',
      change: async () => {
        const text = await documentText(context, format, content)
        return runDocumentJob(context, 'append-to-document', path, format, text)
      },
      success: () =>
        `Appended content to ${label} document "${path}". Note: complex formatting may not be preserved.`,
    })
  const bytes = await createDocument(context, format, content)
  context.signal.throwIfAborted()
  await mkdir(dirname(path), { recursive: true })
  await createFile(path, bytes)
  context.notes.producedFilePath = path
  return `Created ${label} document "${path}".`
}

/** All of it, or nothing when the disk is full: the model would add the whole once more. */
const addToEnd = async (path: string, text: string): Promise<void> => {
  const file = await open(path, 'a')
  const { size } = await file.stat()
  try {
    await file.writeFile(text)
  } catch (error) {
    await file.truncate(size)
    throw error
  } finally {
    await file.close()
  }
}

/** Older programs write letters such as "ü" in another way. Among them those that are added would be noise. */
const isUtf8 = async (path: string): Promise<boolean> => {
  const decoder = new TextDecoder('utf-8', { fatal: true })
  try {
    for await (const piece of createReadStream(path)) decoder.decode(piece, { stream: true })
    decoder.decode()
    return true
  } catch (error) {
    if (error instanceof TypeError) return false
    throw error
  }
}

const addToText = async (context: ToolContext, path: string, content: string): Promise<ToolAnswer> => {
  const status = await statSafe(path)
  if (status && !status.isFile()) return failed(`Error: "${path}" is not a file.`)
  const { head, tail } = await edgesOf(path)
  // Chinese in two bytes for each character may have none of zero.
  if (head.includes(0) || /^(?:fffe|feff)/.test(head.toString('hex')))
    return failed(`Error: "${path}" is not plain text, and adding some would damage it.`)
  if (status && /[^\0-\x7f]/.test(content) && !(await isUtf8(path)))
    return failed(
      `Error: "${path}" is not plain UTF-8 text, and adding to it would damage it. Tell the user.`,
    )
  await mkdir(dirname(path), { recursive: true })
  const end = tail.toString()
  // What was read of a long file may begin within a line break.
  const asInFile = lineBreaksOf(end.replace(/^\n/, ''))
  await addToEnd(path, asInFile(`${appendSeparator(path, end, content)}${content}`))
  context.notes.producedFilePath = path
  return `Appended ${content.length} characters to "${path}".`
}
