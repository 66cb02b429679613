import { access, mkdir, readdir, rename, rm } from 'node:fs/promises'
import { isAbsolute, join } from 'node:path'
import { createLogger, STAGING_SUFFIX } from '#main/node'
import { checkFile } from './check-file.ts'
import { PartialFile } from './partial-file.ts'
import type { ArchiveDownload } from './protocol.ts'
import { type Report, type TransferTools, transfer } from './transfer.ts'
import { unzip } from './unzip.ts'

const logger = createLogger('[downloadWorker]:')

/** Relative to the download's folder, with its parts; none when the content becomes the folder itself. */
const partsOf = (contentPath = ''): readonly string[] => {
  const parts = contentPath.split(/[\\/]/).filter((part) => part !== '' && part !== '.')
  if (isAbsolute(contentPath) || parts.includes('..'))
    throw new Error(`This path leads out of its folder: "${contentPath}"`)
  return parts
}

/** Folders that hold half a download; they go with it, and at the latest with the process. */
export type StagingFolders = Set<string>

/**
 * Fetches an archive and unpacks it. Nothing of it is to be seen under its final name before all of it is
 * there, and nothing of a failure stays.
 */
export const downloadArchive = async (
  tools: TransferTools,
  { url, folder, contentPath, sha256 }: ArchiveDownload,
  { report, signal, stagingFolders }: { report: Report; signal: AbortSignal; stagingFolders: StagingFolders },
): Promise<void> => {
  const parts = partsOf(contentPath)
  const [first] = parts
  const staging = (first === undefined ? folder : join(folder, first)) + STAGING_SUFFIX
  stagingFolders.add(staging)
  try {
    await rm(staging, { recursive: true, force: true })
    report({ status: 'download', file: url })
    const archive = new PartialFile(join(staging, 'temp_download.zip'))
    await transfer(tools, { url: new URL(url), file: archive, report, signal })
    report({ status: 'done', file: url })
    await checkFile(archive, sha256, report)
    report({ status: 'extracting', progress: null })
    await unpack(archive, staging, report, signal)
    await access(join(staging, ...parts))
    await moveIntoPlace(staging, folder, first !== undefined)
  } catch (error) {
    if (!signal.aborted) logger.error('Download operation failed, cleaning up:', error)
    await rm(staging, { recursive: true, force: true }).catch((failure: unknown) =>
      logger.warn('Failed to clean up staging directory:', failure),
    )
    throw error
  } finally {
    stagingFolders.delete(staging)
  }
}

const unpack = async (archive: PartialFile, folder: string, report: Report, signal: AbortSignal) => {
  try {
    await unzip(archive.path, folder, report, signal)
  } catch (error) {
    throw new Error(`Extraction failed (file may be corrupted): ${(error as Error).message}`, {
      cause: error,
    })
  }
  await archive.delete()
}

const moveIntoPlace = async (staging: string, folder: string, isPart: boolean): Promise<void> => {
  try {
    if (!isPart) return await rename(staging, folder)
    await mkdir(folder, { recursive: true })
    for (const name of await readdir(staging)) {
      await rm(join(folder, name), { recursive: true, force: true })
      await rename(join(staging, name), join(folder, name))
    }
  } catch (error) {
    logger.error('Failed to move extracted files to final location:', error)
    throw new Error(`Failed to finalize installation: ${(error as Error).message}`, { cause: error })
  }
  await rm(staging, { recursive: true, force: true })
}
