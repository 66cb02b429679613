import { MAX_EMAIL_ATTACHMENTS_BYTES } from '#shared/limits'
import { notFoundMessage, smartResolve, statSafe, type UserFiles } from '../files/index.ts'
import { failed, type ToolFailure } from '../tools/index.ts'

const inMegabytes = (bytes: number): string => `${(bytes / 1024 ** 2).toFixed(1)} MB`

/** The files that were asked for, or what the model is told. Another file than the person's is never sent along. */
export const resolveEmailAttachments = async (
  files: UserFiles,
  asked: readonly string[],
): Promise<{ readonly paths: readonly string[] } | { readonly error: ToolFailure }> => {
  const paths = new Set<string>()
  let total = 0
  for (const name of asked.filter((entry) => entry.trim())) {
    const found = await smartResolve(files, name, { kind: 'file' })
    const { path, exists, usedFuzzy } = found
    if (!exists || usedFuzzy) {
      const suggestions = exists ? [path] : found.suggestions
      return { error: notFoundMessage('draft_email', name, { suggestions }) }
    }
    await files.assertAllowed(path, 'read')
    const status = await statSafe(path)
    if (!status?.isFile())
      return { error: failed(`Error (draft_email): "${path}" is a folder. Attach the files inside it.`) }
    if (!paths.has(path)) total += status.size
    paths.add(path)
  }
  return total > MAX_EMAIL_ATTACHMENTS_BYTES
    ? {
        error: failed(
          `Error (draft_email): the attachments total ${inMegabytes(total)}, over the ${inMegabytes(MAX_EMAIL_ATTACHMENTS_BYTES)} most mail services accept. Attach fewer files, or share a link to them instead.`,
        ),
      }
    : { paths: [...paths] }
}
