import { readFile } from 'node:fs/promises'
import { reachesOut } from '#shared/consent'
import { fileExtension } from '#shared/files'
import { MAX_FILE_READ_BYTES } from '../../content/index.ts'
import type { ToolContext } from '../../tools/index.ts'
import { factsOf, statSafe, type UserFiles } from '../access/index.ts'

/**
 * What has to be known of a file whose text is changed. Two harmless changes of a table may make a formula that
 * fetches something, and that counts as a program.
 */
export const factsOfChange = async (
  files: UserFiles,
  path: string,
  context: Pick<ToolContext, 'hasReadForeign'>,
  change: (text: string) => string,
) => {
  const facts = await factsOf(files, path, context)
  if (!context.hasReadForeign || !['csv', 'tsv'].includes(fileExtension(path))) return facts
  const { size = 0 } = (await statSafe(path)) ?? {}
  const text = size > 5 * MAX_FILE_READ_BYTES ? '' : await readFile(path, 'utf8').catch(() => '')
  return { ...facts, isProgram: facts.isProgram || reachesOut(change(text)) }
}
