import { readdirSync } from 'node:fs'
import { join } from 'node:path'

const entriesOf = (folder: string) => {
  try {
    return readdirSync(folder, { withFileTypes: true })
  } catch {
    return []
  }
}

/** Finds a program in a folder or below it, however its name is written; archives unpack into more folders. */
export const findExe = (
  folder: string,
  name: string,
  depth = 4,
  platform = process.platform,
): string | null => {
  const wanted = (platform === 'win32' ? `${name}.exe` : name).toLowerCase()
  const entries = entriesOf(folder)
  const found = entries.find((entry) => !entry.isDirectory() && entry.name.toLowerCase() === wanted)
  if (found) return join(folder, found.name)
  if (depth === 0) return null
  for (const entry of entries) {
    const below = entry.isDirectory() && findExe(join(folder, entry.name), name, depth - 1, platform)
    if (below) return below
  }
  return null
}
