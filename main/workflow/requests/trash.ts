import { cp, mkdtemp, rm } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import type { Shell } from 'electron'

/**
 * Puts a file or folder into the system's trash. A disk without one leaves it where it is, and a copy goes to the trash
 * of the home folder. False when that can't take it either.
 */
export const putIntoTrash = async (shell: Pick<Shell, 'trashItem'>, path: string): Promise<boolean> => {
  try {
    await shell.trashItem(path)
    return true
  } catch {
    const folder = await mkdtemp(join(homedir(), '.norvanta-trash-')).catch(() => null)
    if (folder === null) return false
    const copy = join(folder, basename(path))
    return cp(path, copy, { recursive: true, preserveTimestamps: true, verbatimSymlinks: true })
      .then(() => shell.trashItem(copy))
      .then(
        () => true,
        () => false,
      )
      .finally(() => rm(folder, { recursive: true, force: true }))
  }
}
