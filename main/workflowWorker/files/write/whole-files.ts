import { randomUUID } from 'node:crypto'
import { access, chmod, constants, link, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { realPathOf, statSafe } from '../access/index.ts'

/**
 * Puts a new text in the place of a person's file: whatever happens, the old one or the new one is there, or the old
 * one in the trash. Its rights stay, and so do links to it. `keepOld` is called right before its place is taken.
 */
export const replaceFile = async (
  path: string,
  content: string | Uint8Array,
  keepOld: (path: string) => Promise<void>,
): Promise<void> => {
  const file = await realPathOf(path)
  const temporary = join(dirname(file), `.${randomUUID()}.tmp`)
  const { mode } = (await statSafe(file)) ?? {}
  // Whoever made it read-only wants to keep it, and a file can be replaced without being written to.
  if (mode !== undefined) await access(file, constants.W_OK)
  let isKept = false
  try {
    // Nobody may read it meanwhile who couldn't read the old one.
    await writeFile(temporary, content, { flag: 'wx', flush: true, ...(mode !== undefined && { mode }) })
    if (mode !== undefined) await chmod(temporary, mode)
    await keepOld(file)
    isKept = true
    await rename(temporary, file)
  } catch (error) {
    await rm(temporary, { force: true }).catch(() => {})
    // The folder may take no new files, or another program has the file open.
    const { code = '' } = error as NodeJS.ErrnoException
    if (!isKept && !['EACCES', 'EPERM', 'EBUSY'].includes(code)) throw error
    if (!isKept) await keepOld(file)
    // It may lie in the trash by now.
    const old = await readFile(file).catch(() => null)
    await writeFile(file, content, { mode }).catch(async (failure: unknown) => {
      if (old) await writeFile(file, old)
      throw failure
    })
  }
}

/** A new file, which is there whole or not at all. Fails when somebody else has put one there meanwhile. */
export const createFile = async (path: string, content: string | Uint8Array): Promise<void> => {
  const file = await realPathOf(path)
  const temporary = join(dirname(file), `.${randomUUID()}.tmp`)
  try {
    await writeFile(temporary, content, { flag: 'wx', flush: true })
    await link(temporary, file)
  } catch (error) {
    // Some disks know no links.
    if (!['EPERM', 'ENOTSUP', 'ENOSYS', 'EINVAL'].includes((error as NodeJS.ErrnoException).code ?? ''))
      throw error
    await writeFile(file, content, { flag: 'wx', flush: true })
  } finally {
    await rm(temporary, { force: true }).catch(() => {})
  }
}
