import { readFile } from 'node:fs/promises'
import { z } from 'zod'
import { decodeForEditing } from '#main/node'
import { MAX_FILE_READ_BYTES } from '../../content/index.ts'
import { flag } from '../../tools/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { replaceFile } from '../text-files.ts'
import { statSafe } from '../user-files.ts'

export const editUserFile = defineFileTool({
  name: 'edit_user_file',
  description: 'Replace text in a text file.',
  isDoneOnce: true,
  input: z.object({
    filePath: z.string(),
    find: z.string().describe('Exact text to replace'),
    replace: z.string().optional().describe('Nothing to delete it'),
    replaceAll: flag(),
  }),
  run: async ({ filePath, find, replace = '', replaceAll = false }, files, context) => {
    if (!find) return 'Error: "find" text is required.'
    const found = await smartResolve(files, filePath, { kind: 'file', isExact: true })
    const { path } = found
    if (!found.exists)
      return found.suggestions.length > 0
        ? notFoundMessage('edit_user_file', filePath, found)
        : `Error: "${filePath}" does not exist or cannot be read. Use write_user_file to create it.`
    await files.assertAllowed(path, 'write')
    const refusal = whyNoText(path)
    if (refusal) return refusal
    const status = await statSafe(path)
    if (!status?.isFile()) return `Error: "${path}" is not a file.`
    if (status.size > 5 * MAX_FILE_READ_BYTES)
      return `Error: File is too large to edit (${status.size} bytes). Use run_command to change it.`

    const text = decodeForEditing(await readFile(path, { signal: context.signal }))
    if (text === null)
      return `Error: "${path}" is not plain UTF-8 text, and editing it would damage it. Tell the user.`
    // The model writes each line break in one character, also where the file has two.
    const hasTwo = text.includes('\r\n') && !/(?<!\r)\n/.test(text)
    const asInFile = (part: string) => (hasTwo ? part.replace(/\r?\n/g, '\r\n') : part)
    const pieces = text.split(asInFile(find))
    const count = pieces.length - 1
    if (count === 0) return `Error: The text to replace was not found in "${path}".`
    if (count > 1 && !replaceAll)
      return `Error: Found ${count} occurrences of the text in "${path}". Set replaceAll="true" to replace all, or provide more specific text.`
    await replaceFile(path, pieces.join(asInFile(replace)))
    context.notes.producedFilePath = path
    return `${fuzzyNote(filePath, found)}Edited "${path}" (${count} replacement(s)).`
  },
})
