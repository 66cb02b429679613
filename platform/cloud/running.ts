import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const fileOf = (dataFolder: string) => join(dataFolder, 'running.json')

/**
 * The address of a cloud that already serves this folder. Two of them would overwrite each other's
 * accounts, so whoever comes second uses the first.
 */
export const findRunningCloud = async (dataFolder: string): Promise<string | null> => {
  try {
    const { url } = JSON.parse(readFileSync(fileOf(dataFolder), 'utf8')) as { url: string }
    await fetch(url, { signal: AbortSignal.timeout(2000), redirect: 'manual' })
    return url
  } catch {
    // Nobody left a note, or nobody answers at its address any more.
    return null
  }
}

/** Leaves the note that `findRunningCloud` reads; returns what takes it away. */
export const announceCloud = (dataFolder: string, url: string): (() => void) => {
  writeFileSync(fileOf(dataFolder), JSON.stringify({ url }))
  return () => rmSync(fileOf(dataFolder), { force: true })
}
