import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'

const PREFIX = 'norvanta-tests-'

/** @param {number} processId */
const isRunning = (processId) => {
  try {
    return process.kill(processId, 0)
  } catch {
    return false
  }
}
/** @param {string} folder */
const remove = (folder) => rmSync(folder, { recursive: true, force: true, maxRetries: 5 })

/**
 * From here on every program that we start keeps its temporary files in one folder, which goes with us. That
 * of a run that was killed goes with the next one.
 */
export const useOwnTemporaryFolder = () => {
  const shared = tmpdir()
  if (basename(shared).startsWith(PREFIX)) return
  for (const name of readdirSync(shared))
    if (name.startsWith(PREFIX) && !isRunning(Number(name.slice(PREFIX.length)))) remove(join(shared, name))

  const own = join(shared, `${PREFIX}${process.pid}`)
  // A run that was killed may have had our number.
  remove(own)
  mkdirSync(own)
  // Windows calls it TEMP.
  process.env.TMPDIR = process.env.TEMP = own
  process.once('exit', () => {
    try {
      remove(own)
    } catch {
      // A program that is still ending writes there; the next run takes it away.
    }
  })
}
