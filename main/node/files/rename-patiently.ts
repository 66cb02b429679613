import fs from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'

/** Errors of Windows while a virus scanner or the search index has the old file open. */
const passingErrors = new Set(['EPERM', 'EACCES', 'EBUSY'])
const ATTEMPTS = 6

/** Gives a file or folder another name, also when other programs look at it for a moment. */
export const renamePatiently = async (from: string, to: string, attempt = 1): Promise<void> => {
  try {
    await fs.rename(from, to)
  } catch (error) {
    if (attempt === ATTEMPTS || !passingErrors.has((error as NodeJS.ErrnoException).code ?? '')) throw error
    await delay(10 * 2 ** attempt)
    await renamePatiently(from, to, attempt + 1)
  }
}
