import { realpath, stat } from 'node:fs/promises'
import { isProgramName } from '#shared/consent'
import { fileExtension } from '#shared/files'

/** Whether opening this file would run something instead of showing it. A link may be called like a document. */
export const isProgramFile = async (path: string): Promise<boolean> => {
  const real = await realpath(path).catch(() => path)
  if (isProgramName(path) || isProgramName(real)) return true
  const file = await stat(path).catch(() => null)
  // Elsewhere than on Windows any file can be marked as a program, whatever it is called.
  return !fileExtension(real) && file !== null && file.isFile() && (file.mode & 0o111) !== 0
}
