import { i18n } from '#shared/localization'
import type { DownloadFailure, DownloadProgress } from '#shared/models'

/** A download as people see it: how far it is in percent, and the rest in words. */
export interface DownloadView {
  readonly isDownloading: boolean
  /** The files are there and are being unpacked. */
  readonly isPreparing: boolean
  readonly progress: number
  readonly message: string
  readonly totalSize: string
  readonly speed: string
  readonly timeRemaining: string
}

export const noDownload: DownloadView = {
  isDownloading: false,
  isPreparing: false,
  progress: 0,
  message: '',
  totalSize: '',
  speed: '',
  timeRemaining: '',
}

const MIB = 1024 * 1024

const quantity = (value: number, unit: string, maximumFractionDigits: number) =>
  new Intl.NumberFormat(i18n.language, { style: 'unit', unit, maximumFractionDigits }).format(value)

/** "4.2 GB" */
export const formatFileSize = (megabytes: number): string =>
  megabytes < 1024 ? quantity(megabytes, 'megabyte', 0) : quantity(megabytes / 1024, 'gigabyte', 1)

const formatTime = (seconds: number): string => {
  if (seconds < 60) return quantity(Math.max(1, seconds), 'second', 0)
  return seconds < 3600 ? quantity(seconds / 60, 'minute', 0) : quantity(seconds / 3600, 'hour', 1)
}

const sharesOf = ({
  downloadedBytes,
  totalBytes,
  bytesPerSecond,
}: DownloadProgress & { status: 'progress' }): Partial<DownloadView> => ({
  progress: totalBytes ? (100 * downloadedBytes) / totalBytes : 0,
  totalSize: totalBytes ? formatFileSize(totalBytes / MIB) : '',
  speed: bytesPerSecond > 0 ? quantity(bytesPerSecond / MIB, 'megabyte-per-second', 1) : '',
  timeRemaining:
    totalBytes && bytesPerSecond > 0 ? formatTime((totalBytes - downloadedBytes) / bytesPerSecond) : '',
})

/** The next picture of a download that goes on. What an update doesn't tell stays. */
export const followDownload = (before: DownloadView, update: DownloadProgress): DownloadView => {
  const running = { ...before, isDownloading: true, isPreparing: false, message: '' }
  if (update.status === 'progress') return { ...running, ...sharesOf(update) }
  if (update.status === 'retrying')
    return {
      ...running,
      speed: '',
      timeRemaining: '',
      message: i18n.t('common:intelligentTasks.loading.retrying'),
    }
  if (update.status === 'verifying')
    return {
      ...running,
      speed: '',
      timeRemaining: '',
      message: i18n.t('common:intelligentTasks.loading.verifying'),
    }
  if (update.status === 'extracting')
    return { ...noDownload, isPreparing: true, progress: update.progress ?? 0 }
  return running
}

export const describeDownloadFailure = (failure: DownloadFailure): string =>
  failure.reason === 'no-space'
    ? i18n.t('common:textGeneration.edit.modelSelection.notEnoughSpaceDetail', {
        required: formatFileSize(failure.requiredMb),
        free: formatFileSize(failure.freeMb),
      })
    : i18n.t('common:textGeneration.edit.modelSelection.downloadError')
