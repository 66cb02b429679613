/** What the worker that fetches large files and its owners say to each other. */
export type { ArchiveDownload, DownloadMessage, DownloadRequest, FileDownload } from './protocol.ts'
