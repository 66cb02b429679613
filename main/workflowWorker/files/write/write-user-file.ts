import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { z } from 'zod'
import { makingActs } from '#shared/consent'
import { detectFormat, formatLabel } from '#shared/files'
import { savedContentOf } from '../../content/index.ts'
import { createDocument } from '../../documents/index.ts'
import { failed, flag } from '../../tools/index.ts'
import { factsOf, statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { whyNoText } from '../kinds.ts'
import { writingBehind } from '../reading.ts'
import { fuzzyNote, smartResolveParent } from '../smart-resolve.ts'
import { withShownText } from './shown-text.ts'
import { createFile, replaceFile } from './whole-files.ts'

export const writeUserFile = defineFileTool({
  name: 'write_user_file',
  description: 'Create a text file, or a Word, Excel, PowerPoint or PDF document from Markdown.',
  input: z.object({
    filePath: z.string().describe('Only a name for a new file, such as notes.txt'),
    content: z.string().optional().describe('The text; else saved content is written'),
    contentRef: z.string().optional().describe('Id of saved content, such as s1'),
    title: z.string().optional().describe('Of a document'),
    overwrite: flag(),
  }),
  brings: 'nothing',
  acts: async ({ filePath, content: given, contentRef, overwrite = false }, files, context) => {
    const { path } = await smartResolveParent(files, filePath)
    await files.assertAllowed(path, 'write')
    const found = savedContentOf(context).resolveStoredContent(context, given, contentRef)
    const facts = await factsOf(files, path, context)
    // Then nothing is written.
    if (facts.version !== undefined && !overwrite) return []
    const acts = [...makingActs(facts, found.content), ...(await writingBehind(files, path, context))]
    return withShownText(acts, found)
  },
  run: async ({ filePath, content: given, contentRef, title, overwrite = false }, files, context) => {
    const target = await smartResolveParent(files, filePath)
    const { path } = target
    await files.assertAllowed(path, 'write')
    const format = detectFormat(path)
    const refusal = format ? null : whyNoText(path)
    if (refusal) return refusal

    const saved = savedContentOf(context)
    const { content } = saved.resolveStoredContent(context, given, contentRef)
    if (!content.trim())
      return contentRef
        ? failed(
            `Error: no saved content with id "${contentRef}" — nothing to write. Use list_stored_content to see available ids, or produce the text again with generate_text.`,
          )
        : failed(
            'Error: no content to write. Pass `content`, or produce the text first with generate_text/summarize_text.',
          )

    const status = await statSafe(path)
    if (status?.isDirectory()) return failed(`Error: "${path}" is a directory. Add the name of the file.`)
    if (status && !overwrite)
      return failed(
        `Error: "${path}" already exists. Set overwrite="true" to replace it, or use edit_user_file / append_to_file.`,
      )
    const written = format ? await createDocument(context, format, content, title?.trim()) : content
    context.signal.throwIfAborted()
    await mkdir(dirname(path), { recursive: true })
    // Nothing that somebody else has put there meanwhile is lost.
    if (status) await replaceFile(path, written, context.keepOld)
    else await createFile(path, written)
    saved.setLastSelected(content)
    context.notes.producedFilePath = path
    const verb = `${fuzzyNote(filePath, target)}${status ? 'Overwrote' : 'Created'}`
    return format
      ? `${verb} ${formatLabel(format)} document "${path}" (${written.length} bytes).`
      : `${verb} "${path}" (${content.length} characters).`
  },
})
