import fs from 'node:fs/promises'
import { join } from 'node:path'
import { portableFileName } from '#shared/files'

const skipped = new Set(['node_modules', '.git'])

interface CollectedFile {
  readonly path: string
  readonly packagePath: string
  /** In bytes. */
  readonly size: number
}

interface Collection {
  readonly files: CollectedFile[]
  /** Files and folders that can't be read, as they would be called in the package. */
  readonly unreadable: string[]
}

const collect = async (path: string, packagePath: string, into: Collection): Promise<void> => {
  try {
    const entry = await fs.lstat(path)
    if (entry.isFile()) {
      await fs.access(path, fs.constants.R_OK)
      into.files.push({ path, packagePath, size: entry.size })
    }
    if (!entry.isDirectory()) return
    for (const name of await fs.readdir(path))
      if (!skipped.has(name))
        await collect(join(path, name), `${packagePath}/${portableFileName(name)}`, into)
  } catch {
    into.unreadable.push(packagePath)
  }
}

/**
 * All files at a path that somebody has chosen, which may be a link. Those inside count as if they weren't there: one
 * could carry a private file away.
 */
export const collectFiles = async (path: string, packagePath: string): Promise<Collection> => {
  const collection: Collection = { files: [], unreadable: [] }
  await collect(await fs.realpath(path), packagePath, collection)
  return collection
}
