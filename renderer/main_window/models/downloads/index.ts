/** Downloads of models as people see them. */
export {
  type DownloadView,
  describeDownloadFailure,
  followDownload,
  formatFileSize,
  noDownload,
} from './download-view.ts'
