import fs, { type FileHandle } from 'node:fs/promises'
import { dirname } from 'node:path'
import { renamePatiently } from './patiently.ts'

const writeInPieces = async (path: string, write: WriteContent): Promise<void> => {
  const file = await fs.open(path, 'w', 0o600)
  try {
    await write(file)
    await file.sync()
  } finally {
    await file.close()
  }
}

const temporaryOf = (path: string): string => `${path}.tmp`

/** Removes such a file, with what a write has left that was cut off. */
export const removeFile = async (path: string): Promise<void> => {
  for (const one of [temporaryOf(path), path]) await fs.rm(one, { force: true })
}

/** Writes the content piece by piece, for what is too large to be made in one go. */
type WriteContent = (file: FileHandle) => Promise<void>

/**
 * Writes a file that only this user can read. Whatever happens meanwhile, the old content or the new
 * one stands under its name, never a part. Two writes of one file at once must be queued.
 */
export const writeFileAtomic = async (
  path: string,
  content: string | Uint8Array | WriteContent,
): Promise<void> => {
  const temporary = temporaryOf(path)
  await fs.mkdir(dirname(path), { recursive: true })
  try {
    if (typeof content === 'function') await writeInPieces(temporary, content)
    else await fs.writeFile(temporary, content, { mode: 0o600, flush: true })
    await renamePatiently(temporary, path)
  } catch (error) {
    await fs.rm(temporary, { force: true }).catch(() => {})
    throw error
  }
}
