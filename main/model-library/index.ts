export type { ModelDownloadManager } from './records.ts'
