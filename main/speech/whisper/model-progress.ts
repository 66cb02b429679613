import type { WhisperAssetProgress } from './records.ts'

const DOWNLOAD_SHARE = 0.95

/** One bar for download and unpacking, which never goes back: give it each step, and it gives what to show. */
export const createModelProgressTracker = () => {
  let highest = 0
  return ({ status, progress }: WhisperAssetProgress): Required<WhisperAssetProgress> => {
    if (progress !== undefined) {
      const percent =
        status === 'extracting' ? 95 + progress * (1 - DOWNLOAD_SHARE) : progress * DOWNLOAD_SHARE
      highest = Math.max(highest, percent)
    }
    return { status, progress: status === 'ready' ? 100 : highest }
  }
}
