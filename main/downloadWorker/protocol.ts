import type { DownloadProgress } from '#shared/models'

/** A file that is fetched to `folder` under `fileName`; a broken download goes on where it ended. */
export interface FileDownload {
  readonly type: 'download-file'
  /** Every answer repeats it. Two downloads at once never share one. */
  readonly requestId: string
  readonly url: string
  readonly folder: string
  /** Without it, the name that the address gives. */
  readonly fileName?: string
  /** What the file must be, in hexadecimal. */
  readonly sha256?: string
  /** A file that turns out to be larger isn't fetched. */
  readonly maxBytes?: number
}

/** An archive whose content is put below `folder`. */
export interface ArchiveDownload {
  readonly type: 'download-archive'
  readonly requestId: string
  readonly url: string
  readonly folder: string
  /**
   * What must be there afterwards, relative to `folder`. Without it the content becomes the folder itself,
   * which mustn't exist yet.
   */
  readonly contentPath?: string
  readonly sha256?: string
}

export type DownloadRequest =
  FileDownload | ArchiveDownload | { readonly type: 'cancel'; readonly requestId: string }

/** Each download ends with one of the last three. */
export type DownloadMessage =
  | { readonly type: 'progress'; readonly requestId: string; readonly progress: DownloadProgress }
  | { readonly type: 'done'; readonly requestId: string }
  | { readonly type: 'cancelled'; readonly requestId: string }
  | {
      readonly type: 'error'
      readonly requestId: string
      /** For the log. */
      readonly message: string
      /** Set when the disk is too full for it. */
      readonly space?: { readonly requiredMb: number; readonly freeMb: number }
    }
