import { homedir } from 'node:os'
import { join, normalize, resolve } from 'node:path'

/** A path as people and the assistant write it: "~" is the home folder, and others begin in the assistant's own. */
export const resolveUserPath = (path: string, workspaceFolder: string | null, home = homedir()): string => {
  const written = path.trim()
  if (/^~(?:$|[/\\])/.test(written)) return normalize(join(home, written.slice(1)))
  return resolve(workspaceFolder ?? '', written)
}
