import fs from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'

/** A virus scanner or the search index has the file open on Windows, or this process has too many open. */
const passingErrors = new Set(['EPERM', 'EACCES', 'EBUSY', 'EMFILE', 'ENFILE'])
const ATTEMPTS = 6

/** Does something with a file again when it fails for a reason that passes by itself. */
export const patiently = async <Result>(act: () => Promise<Result>, attempt = 1): Promise<Result> => {
  try {
    return await act()
  } catch (error) {
    if (attempt === ATTEMPTS || !passingErrors.has((error as NodeJS.ErrnoException).code ?? '')) throw error
    await delay(10 * 2 ** attempt)
    return patiently(act, attempt + 1)
  }
}

/** Gives a file or folder another name, also when other programs look at it for a moment. */
export const renamePatiently = (from: string, to: string): Promise<void> =>
  patiently(() => fs.rename(from, to))
