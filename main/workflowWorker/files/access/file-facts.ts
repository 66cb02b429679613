import type { Stats } from 'node:fs'
import { lstat, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { type FileFacts, isDocumentName, isScriptName } from '#shared/consent'
import { fileExtension } from '#shared/files'
import type { UserFiles } from './user-files.ts'

/** Tells one state of a file from all others. */
export const versionOf = ({ mtimeMs, size }: Pick<Stats, 'mtimeMs' | 'size'>): string => `${mtimeMs}/${size}`

/** A folder with more entries is taken for one with programs. */
const MOST_ENTRIES = 20_000

/** Sticks mark all their files as programs: those that people look at aren't run all the same. */
const isMarked = (path: string, { mode }: Stats): boolean => (mode & 0o111) !== 0 && !isDocumentName(path)

/** Whether the system runs the file, or somebody may run one in the folder. */
const holdsProgram = async (path: string): Promise<boolean> => {
  const waiting = [path]
  for (let seen = 0; waiting.length > 0; seen++) {
    const current = waiting.pop() ?? ''
    const status = await lstat(current).catch(() => null)
    if (seen > MOST_ENTRIES) return true
    if (status?.isDirectory())
      waiting.push(...(await readdir(current).catch(() => [])).map((name) => join(current, name)))
    else if (status?.isFile() && isMarked(current, status)) return true
    else if (current !== path && isScriptName(current)) return true
  }
  return false
}

/**
 * What has to be known of a file or folder that a call makes, changes or takes away. `source` is what comes there
 * from elsewhere. To look for programs takes a while, and only matters once a stranger may be behind the call.
 */
export const factsOf = async (
  { paths }: UserFiles,
  path: string,
  { hasReadForeign }: { readonly hasReadForeign: boolean },
  source = path,
): Promise<FileFacts> => {
  const [entry, from] = await Promise.all([path, source].map((one) => lstat(one).catch(() => null)))
  const isFolder = from?.isDirectory() ?? false
  // A text with another ending may be a letter that fetches something when it is opened.
  const isOther = !isFolder && fileExtension(source) !== fileExtension(path)
  return {
    path: paths.describePath(path),
    version: entry ? versionOf(entry) : undefined,
    isFolder,
    isProgram:
      hasReadForeign &&
      (isOther || (await holdsProgram(source)) || (source !== path && (await holdsProgram(path)))),
  }
}
