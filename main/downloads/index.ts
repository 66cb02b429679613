/** Fetches large files in a worker process, so that the main process never waits for them. */
export { BuildDownloads } from './build-downloads.ts'
export { downloadModel, downloadWithResume } from './download-here.ts'
export { DownloadCancelledError, DownloadError, Downloader, downloadFailureOf } from './downloader.ts'
export { SharedDownloads } from './shared-downloads.ts'
