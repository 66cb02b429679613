const KB = 1024
const MB = KB * KB
const oneDigit = { minimumFractionDigits: 1, maximumFractionDigits: 1 }

/** The size of a package in bytes, as people read it. */
export const formatDownloadSize = (bytes: number, language: string): string => {
  if (bytes < KB) return `${bytes} B`
  return bytes < MB ? `${Math.round(bytes / KB)} KB` : `${(bytes / MB).toLocaleString(language, oneDigit)} MB`
}
