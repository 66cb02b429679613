import { readlink, realpath } from 'node:fs/promises'
import { basename, dirname, join, resolve } from 'node:path'

/** As many links may follow one another; more of them most likely go in circles. */
const MAX_LINKS = 40

/** Where a path leads once all links are followed, also one of a file that doesn't exist yet. */
export const realPathOf = async (path: string, links = 0): Promise<string> => {
  try {
    return await realpath(path)
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    if ((code !== 'ENOENT' && code !== 'ENOTDIR') || links > MAX_LINKS) throw error
  }
  const folder = dirname(path)
  if (folder === path) return path
  const realFolder = await realPathOf(folder, links)
  // A link to nothing: whoever writes to it creates the file where it points.
  const target = await readlink(path).catch(() => null)
  return target === null
    ? join(realFolder, basename(path))
    : realPathOf(resolve(realFolder, target), links + 1)
}

/** The same for what stands under the path itself, which is a link perhaps. */
export const realEntryOf = async (path: string): Promise<string> =>
  dirname(path) === path ? path : join(await realPathOf(dirname(path)), basename(path))
