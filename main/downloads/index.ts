/**
 * Fetches large files in a worker process, so that the main process never waits for them.
 *
 * For others:
 * - `Downloader`: a large file or archive, fetched by a worker that goes on where it was
 * - `SharedDownloads`: the same download once for everybody who waits
 */

export { BuildDownloads } from './build-downloads.ts'
export { downloadModel, downloadWithResume } from './download-here.ts'
export { DownloadCancelledError, DownloadError, Downloader, downloadFailureOf } from './downloader.ts'
export { SharedDownloads } from './shared-downloads.ts'
