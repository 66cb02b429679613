import type { DownloadProgress } from '#shared/models'
import type { WhisperAssetProgress } from './records.ts'

/** How much of the bar the download gets; the rest is for unpacking. */
const DOWNLOAD_PERCENT = 95

export const assetProgressOf = (step: DownloadProgress): WhisperAssetProgress => {
  if (step.status === 'download') return { status: 'download' }
  if (step.status === 'extracting')
    return { status: 'extracting', ...(step.progress !== null && { progress: step.progress }) }
  return {
    status: 'progress',
    ...(step.status === 'progress' &&
      step.totalBytes && { progress: (100 * step.downloadedBytes) / step.totalBytes }),
  }
}

/** One bar for download and unpacking, which never goes back: give it each step, and it gives what to show. */
export const createModelProgressTracker = () => {
  let highest = 0
  return ({ status, progress }: WhisperAssetProgress): Required<WhisperAssetProgress> => {
    if (progress !== undefined) {
      const percent =
        status === 'extracting'
          ? DOWNLOAD_PERCENT + (progress * (100 - DOWNLOAD_PERCENT)) / 100
          : (progress * DOWNLOAD_PERCENT) / 100
      highest = Math.max(highest, percent)
    }
    return { status, progress: status === 'ready' ? 100 : highest }
  }
}
