import { createHash } from 'node:crypto'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** The system takes no socket whose path is longer than this, with some room left. */
const longest = 100

/** A socket in the folder, or in the temporary one when the folder lies too deep. */
export const shortSocketPath = (folder: string, name: string): string => {
  const path = join(folder, `${name}.sock`)
  if (path.length < longest) return path
  const short = createHash('sha256').update(folder).digest('hex').slice(0, 24)
  return join(tmpdir(), `norvanta-${short}-${name}.sock`)
}
