import { chmod, copyFile, cp, lstat, mkdir, readdir, utimes } from 'node:fs/promises'
import { join } from 'node:path'

interface CopyTreeOptions {
  readonly preserveTimestamps: boolean
  readonly verbatimSymlinks: boolean
  readonly filter: (source: string) => boolean
}

/**
 * Does what `cp` of Node does for folders. That one looks at the folders above each file again and again, which takes
 * several times as long as copying.
 */
export const copyTree = async (source: string, target: string, options: CopyTreeOptions): Promise<void> => {
  const { preserveTimestamps, filter } = options
  if (!filter(source)) return
  const entry = await lstat(source)
  if (entry.isFile()) {
    await copyFile(source, target)
    if (preserveTimestamps) await utimes(target, entry.atime, entry.mtime)
  } else if (entry.isDirectory()) {
    await mkdir(target)
    for (const name of await readdir(source)) await copyTree(join(source, name), join(target, name), options)
    // Into a folder that may not be written nothing could be copied before.
    await chmod(target, entry.mode)
  } else await cp(source, target, options)
}
