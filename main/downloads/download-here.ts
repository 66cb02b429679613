import { existsSync } from 'node:fs'
import { join } from 'node:path'
import {
  type ArchiveDownload,
  downloadArchive,
  downloadFile,
  type FileDownload,
  HttpClient,
  longPatience,
  type TransferTools,
} from '#main/downloadWorker'
import type { DownloadProgress } from '#shared/models'

type OnProgress = (progress: DownloadProgress) => void

const patientTools: TransferTools = { client: new HttpClient(), newPatience: longPatience }
const endless = new AbortController().signal

/**
 * Fetches one file without a worker, for what is small or rare. It goes on where an earlier try ended, and waits for a
 * network that is gone.
 */
export const downloadWithResume = (
  file: Omit<FileDownload, 'type' | 'requestId'>,
  onProgress: OnProgress = () => undefined,
  tools = patientTools,
): Promise<void> =>
  downloadFile(tools, { ...file, type: 'download-file', requestId: file.url }, onProgress, endless)

/** The same for an archive, whose content is put below the folder. What is there already isn't fetched. */
export const downloadModel = async (
  archive: Omit<ArchiveDownload, 'type' | 'requestId'>,
  onProgress: OnProgress = () => undefined,
  tools = patientTools,
): Promise<void> => {
  const { url, folder, contentPath = '' } = archive
  if (!url) throw new Error('No model url')
  if (existsSync(join(folder, contentPath))) return
  await downloadArchive(
    tools,
    { ...archive, type: 'download-archive', requestId: url },
    { report: onProgress, signal: endless, stagingFolders: new Set() },
  )
}
