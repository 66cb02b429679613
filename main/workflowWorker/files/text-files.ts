import { randomUUID } from 'node:crypto'
import { access, chmod, constants, link, open, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { realPathOf } from './real-path.ts'
import { statSafe } from './user-files.ts'

/**
 * Puts a new text in the place of a person's file: whatever happens, the old one or the new one is there. Its
 * rights stay, and so do links to it.
 */
export const replaceFile = async (path: string, content: string | Uint8Array): Promise<void> => {
  const file = await realPathOf(path)
  const temporary = join(dirname(file), `.${randomUUID()}.tmp`)
  const { mode } = (await statSafe(file)) ?? {}
  // Whoever made it read-only wants to keep it, and a file can be replaced without being written to.
  if (mode !== undefined) await access(file, constants.W_OK)
  try {
    await writeFile(temporary, content, { flag: 'wx', flush: true })
    if (mode !== undefined) await chmod(temporary, mode)
    await rename(temporary, file)
  } catch (error) {
    await rm(temporary, { force: true }).catch(() => {})
    // The folder may take no new files, or another program has the file open.
    if (!['EACCES', 'EPERM', 'EBUSY'].includes((error as NodeJS.ErrnoException).code ?? '')) throw error
    const old = await readFile(file)
    await writeFile(file, content).catch(async (failure: unknown) => {
      await writeFile(file, old)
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

const SEEN_BYTES = 4096

/** The first and the last bytes of a file; none of one that can't be read. */
export const edgesOf = async (path: string, size = SEEN_BYTES): Promise<{ head: Buffer; tail: Buffer }> => {
  const status = await statSafe(path)
  const length = Math.min(size, status?.size ?? 0)
  const [head, tail] = [Buffer.alloc(length), Buffer.alloc(length)]
  const file = status?.isFile() ? await open(path).catch(() => null) : null
  if (!file) return { head: Buffer.alloc(0), tail: Buffer.alloc(0) }
  try {
    await file.read(head, 0, length, 0)
    await file.read(tail, 0, length, (status?.size ?? 0) - length)
    return { head, tail }
  } finally {
    await file.close()
  }
}
