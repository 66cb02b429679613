import { statfs } from 'node:fs/promises'

const MIB = 1024 * 1024

/** What the disk of a folder has left for this user, in MiB; null when the system doesn't tell. */
export const getFreeSpaceMb = async (folder: string): Promise<number | null> => {
  try {
    const { bsize, bavail } = await statfs(folder)
    return Math.floor((bsize * bavail) / MIB)
  } catch {
    return null
  }
}
