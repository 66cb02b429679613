import { readFile } from 'node:fs/promises'
import { z } from 'zod'
import type { TextReplacement } from '#main/documentWorker'
import { decodeForEditing } from '#main/node'
import { makingActs } from '#shared/consent'
import { type DocumentFormat, detectFormat, formatLabel } from '#shared/files'
import { LARGEST_TEXT_FILE } from '../../content/index.ts'
import { runDocumentJob } from '../../documents/index.ts'
import { failed, flag, type ToolAnswer, type ToolContext, type ToolFailure } from '../../tools/index.ts'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { writingBehind } from '../reading.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { changeDocument } from './change-document.ts'
import { factsOfChange } from './changed-table.ts'
import { lineBreaksOf } from './line-breaks.ts'
import { replaceFile } from './whole-files.ts'

export const editUserFile = defineFileTool({
  name: 'edit_user_file',
  description: 'Replace text in a text file or a document.',
  isDoneOnce: true,
  input: z.object({
    filePath: z.string(),
    find: z.string().describe('Exact text to replace'),
    replace: z.string().optional().describe('Nothing to delete it'),
    replaceAll: flag(),
  }),
  // Whether a text stands in a file can be found out by trying.
  brings: 'private',
  acts: async ({ filePath, find, replace = '' }, files, context) => {
    const { path, exists } = await smartResolve(files, filePath, { kind: 'file', isExact: true })
    if (!exists) return []
    await files.assertAllowed(path, 'write')
    const facts = await factsOfChange(files, path, context, (text) => text.split(find).join(replace))
    return [...makingActs(facts, replace), ...(await writingBehind(files, path, context))]
  },
  run: async ({ filePath, find, replace = '', replaceAll = false }, files, context) => {
    if (!find) return failed('Error: "find" text is required.')
    const found = await smartResolve(files, filePath, { kind: 'file', isExact: true })
    const { path } = found
    if (!found.exists)
      return found.suggestions.length > 0
        ? notFoundMessage('edit_user_file', filePath, found)
        : failed(`Error: "${filePath}" does not exist or cannot be read. Use write_user_file to create it.`)
    await files.assertAllowed(path, 'write')
    const format = detectFormat(path)
    const edit = { find, replace, isEvery: replaceAll }
    const answer = format
      ? await editDocument(context, path, format, edit)
      : await editText(context, path, edit)
    return typeof answer === 'string' ? `${fuzzyNote(filePath, found)}${answer}` : answer
  },
})

const notFound = (path: string, count: number): ToolFailure =>
  count === 0
    ? failed(`Error: The text to replace was not found in "${path}".`)
    : failed(
        `Error: Found ${count} occurrences of the text in "${path}". Set replaceAll="true" to replace all, or provide more specific text.`,
      )

const editDocument = (
  context: ToolContext,
  path: string,
  format: DocumentFormat,
  edit: TextReplacement,
): Promise<ToolAnswer> =>
  changeDocument(context, {
    path,
    format,
    tool: 'edit_user_file',
    change: () => runDocumentJob(context, 'edit-document', path, format, edit),
    success: (count) =>
      `Edited ${formatLabel(format)} document "${path}" (${count} replacement(s)). Note: complex formatting may not be preserved.`,
    notFound: (count) => notFound(path, count),
  })

const editText = async (
  context: ToolContext,
  path: string,
  { find, replace, isEvery }: TextReplacement,
): Promise<ToolAnswer> => {
  const refusal = whyNoText(path)
  if (refusal) return refusal
  const status = await statSafe(path)
  if (!status?.isFile()) return failed(`Error: "${path}" is not a file.`)
  if (status.size > LARGEST_TEXT_FILE)
    return failed(`Error: File is too large to edit (${status.size} bytes). Use run_command to change it.`)

  const text = decodeForEditing(await readFile(path, { signal: context.signal }))
  if (text === null)
    return failed(`Error: "${path}" is not plain UTF-8 text, and editing it would damage it. Tell the user.`)
  const asInFile = lineBreaksOf(text)
  const pieces = text.split(asInFile(find))
  const count = pieces.length - 1
  if (count === 0 || (count > 1 && !isEvery)) return notFound(path, count)
  await replaceFile(path, pieces.join(asInFile(replace)), context.keepOld)
  context.notes.producedFilePath = path
  return `Edited "${path}" (${count} replacement(s)).`
}
