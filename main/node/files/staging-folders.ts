import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'

/** An archive is unpacked into a folder of this ending first, and nothing else ever has it. */
export const STAGING_SUFFIX = '.downloading'

/** Deletes what unfinished downloads left in a folder. */
export const cleanupStaleStagingDirs = async (folder: string): Promise<void> => {
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const stale = entries.filter((entry) => entry.isDirectory() && entry.name.endsWith(STAGING_SUFFIX))
  for (const { name } of stale)
    await rm(join(folder, name), { recursive: true, force: true }).catch(() => undefined)
}
