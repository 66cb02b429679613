import { lstat, readdir, realpath } from 'node:fs/promises'
import { join } from 'node:path'
import { portableFileName } from '#shared/files'

const skipped = new Set(['node_modules', '.git'])

interface CollectedFile {
  readonly path: string
  readonly packagePath: string
  /** In bytes. */
  readonly size: number
}

const filesAt = async (path: string, packagePath: string): Promise<readonly CollectedFile[]> => {
  const entry = await lstat(path)
  if (entry.isFile()) return [{ path, packagePath, size: entry.size }]
  if (!entry.isDirectory()) return []
  const names = (await readdir(path)).filter((name) => !skipped.has(name))
  const files: CollectedFile[] = []
  for (const name of names)
    files.push(...(await filesAt(join(path, name), `${packagePath}/${portableFileName(name)}`)))
  return files
}

/**
 * All files at a path that somebody has chosen, which may be a link. Those inside count as if they weren't there: one
 * could carry a private file away.
 */
export const collectFiles = async (path: string, packagePath: string): Promise<readonly CollectedFile[]> =>
  filesAt(await realpath(path), packagePath)
