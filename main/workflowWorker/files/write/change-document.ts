import { basename } from 'node:path'
import type { DocumentChange } from '#main/documentWorker'
import type { DocumentFormat } from '#shared/files'
import { savedContentOf } from '../../content/index.ts'
import { bytesOfChange, documentEditRefusal, MAX_DOCUMENT_BYTES } from '../../documents/index.ts'
import { failed, type ToolAnswer, type ToolContext, type ToolFailure } from '../../tools/index.ts'
import { statSafe } from '../access/index.ts'
import { replaceFile } from './whole-files.ts'

interface ChangedDocument {
  readonly path: string
  readonly format: DocumentFormat
  readonly tool: string
  readonly change: () => Promise<DocumentChange>
  /** The answer that the model gets when all went well. */
  readonly success: (count: number) => string
  readonly notFound?: (count: number) => ToolFailure
}

/** Changes a document of the person, or says why it stays as it is. */
export const changeDocument = async (
  context: ToolContext,
  {
    path,
    format,
    tool,
    change,
    success,
    notFound = () => failed('Error: The text was not found.'),
  }: ChangedDocument,
): Promise<ToolAnswer> => {
  const before = await statSafe(path)
  if (!before?.isFile()) return failed(`Error: "${path}" is not a file.`)
  if (before.size > MAX_DOCUMENT_BYTES)
    return failed(`Error (${tool}): "${path}" is too large to parse (${before.size} bytes).`)
  const result = await change()
  if (result.outcome === 'refused') return documentEditRefusal(format, basename(path), result)
  if (result.outcome === 'not-found') return notFound(result.count)
  const bytes = await bytesOfChange(context, result)
  context.signal.throwIfAborted()
  // The person may have saved their own changes meanwhile.
  if ((await statSafe(path))?.mtimeMs !== before.mtimeMs)
    return failed(
      `Error: "${path}" was changed by somebody else meanwhile, so it was left as it is. Try again.`,
    )
  await replaceFile(path, bytes, context.keepOld)
  savedContentOf(context).setLastSelected(result.markdown)
  context.notes.producedFilePath = path
  return success(result.count)
}
