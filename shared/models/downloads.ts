import type { LlamaFlavorId } from './llama.ts'

/** How a download is going, in numbers: whoever shows it writes the words. */
export type DownloadProgress =
  | { readonly status: 'download'; readonly file: string }
  | {
      readonly status: 'progress'
      readonly downloadedBytes: number
      /** Null while the server doesn't say it. */
      readonly totalBytes: number | null
      readonly bytesPerSecond: number
    }
  /** The connection broke; the next attempt goes on where it did. */
  | {
      readonly status: 'retrying'
      readonly attempt: number
      readonly attempts: number
      readonly delayMs: number
    }
  | { readonly status: 'verifying' }
  /** The file is complete; an archive still has to be unpacked. */
  | { readonly status: 'done'; readonly file: string }
  /** In percent, up to 99; null while it isn't known. */
  | { readonly status: 'extracting'; readonly progress: number | null }

export type DownloadFailure =
  | { readonly reason: 'no-space'; readonly requiredMb: number; readonly freeMb: number }
  /** The log tells more. */
  | { readonly reason: 'failed' }

/** How a model comes to this computer. Each ends with "ready", "cancelled" or "error". */
export type ModelLoadUpdate = { readonly modelName: string } & (
  | DownloadProgress
  | { readonly status: 'ready' }
  | { readonly status: 'cancelled' }
  | { readonly status: 'error'; readonly failure: DownloadFailure }
)

/** The same of a server build. */
export type ServerBuildUpdate<FlavorId extends string> = { readonly flavorId: FlavorId } & (
  | DownloadProgress
  | { readonly status: 'ready' }
)

export type LlamaBuildUpdate = ServerBuildUpdate<LlamaFlavorId>

/** A download needs so much more room than its size. */
export const MODEL_DOWNLOAD_SPACE_HEADROOM = 1.1

/** Both in the same unit. What isn't known is taken to be enough. */
export const hasEnoughSpaceForDownload = (
  free: number | null | undefined,
  needed: number | null | undefined,
): boolean => !needed || typeof free !== 'number' || free >= needed * MODEL_DOWNLOAD_SPACE_HEADROOM
