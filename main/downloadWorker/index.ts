/** What the worker that fetches large files and its owners say to each other, and how it does its work. */
export { downloadArchive } from './download-archive.ts'
export { downloadFile } from './download-file.ts'
export { HttpClient } from './http-client.ts'
export { longPatience, usualPatience } from './patience.ts'
export type { ArchiveDownload, DownloadMessage, DownloadRequest, FileDownload } from './protocol.ts'
export { OversizedFileError, type TransferTools } from './transfer.ts'
export { OversizedArchiveError, UnsafeEntryError, unzip } from './unzip.ts'
