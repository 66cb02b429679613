import { randomUUID } from 'node:crypto'
import { access, chmod, constants, open, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { realPathOf } from './real-path.ts'
import { statSafe } from './user-files.ts'

const startsWith = (bytes: Uint8Array, ...mark: readonly number[]): boolean =>
  mark.every((byte, index) => bytes[index] === byte)

const decoded = (
  bytes: Uint8Array,
  encoding: string,
  options?: { fatal?: boolean; ignoreBOM?: boolean },
): string | null => {
  try {
    return new TextDecoder(encoding, options).decode(bytes)
  } catch {
    return null
  }
}

/** The text of a file in whichever way it is written; null for what is no text. */
export const decodeText = (bytes: Uint8Array): string | null => {
  if (startsWith(bytes, 0xff, 0xfe)) return decoded(bytes, 'utf-16le')
  if (startsWith(bytes, 0xfe, 0xff)) return decoded(bytes, 'utf-16be')
  if (bytes.includes(0)) return null
  return decoded(bytes, 'utf-8', { fatal: true }) ?? decoded(bytes, 'windows-1252')
}

/** Only what comes out the same when it is written again, with the mark that some files begin with. */
export const decodeForEditing = (bytes: Uint8Array): string | null =>
  bytes.includes(0) ? null : decoded(bytes, 'utf-8', { fatal: true, ignoreBOM: true })

/**
 * Puts a new text in the place of a person's file: whatever happens, the old one or the new one is there. Its
 * rights stay, and so do links to it.
 */
export const replaceFile = async (path: string, content: string): Promise<void> => {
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
    await writeFile(file, content)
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
