import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { createLogger } from '#main/node'
import type { PartialFile } from './partial-file.ts'
import type { Report } from './transfer.ts'

const logger = createLogger('[downloadWorker]:')

const checkContent = async (path: string): Promise<void> => {
  try {
    if ((await stat(path)).size === 0) throw new Error('Downloaded file is empty')
  } catch (error) {
    logger.error('Downloaded file validation failed:', error)
    throw new Error(`Downloaded file is invalid: ${(error as Error).message}`)
  }
}

const checkDigest = async (path: string, sha256: string): Promise<void> => {
  const hash = createHash('sha256')
  await pipeline(createReadStream(path), hash)
  const [expected, actual] = [sha256.trim().toLowerCase(), hash.digest('hex')]
  if (actual !== expected) throw new Error(`Checksum mismatch: expected ${expected}, got ${actual}`)
}

/** Fails when a file that has come whole isn't what it should be, and deletes it. */
export const checkFile = async (
  file: PartialFile,
  sha256: string | undefined,
  report: Report,
): Promise<void> => {
  try {
    await checkContent(file.path)
    if (!sha256) return
    report({ status: 'verifying' })
    await checkDigest(file.path, sha256)
  } catch (error) {
    await file.delete()
    throw error
  }
}
