import { DownloadCancelledError } from '#main/downloads'
import { type LlamaCrashInfo, UnsupportedOSVersionError } from '#main/model-runtime/server'
import { messageOf } from '#shared/lib'
import type { RunStatus } from '../run/index.ts'

/** Why the assistant didn't get ready. The windows put the codes into words. */
export const startFailureOf = (error: unknown): RunStatus => {
  const failure = (errorCode: RunStatus['errorCode'], message: string): RunStatus => ({
    status: 'failed',
    errorCode,
    message,
  })
  if (error instanceof DownloadCancelledError) return failure('CANCELED', 'Model download was canceled.')
  const message = messageOf(error, 'Failed to download models')
  return failure(
    error instanceof UnsupportedOSVersionError ? 'UNSUPPORTED_OS_VERSION' : 'MODEL_LOAD_FAILED',
    message,
  )
}

export const serverLossOf = (crash: LlamaCrashInfo | null): RunStatus => ({
  status: 'failed',
  errorCode: 'SERVER_LOST',
  ...(crash?.likelyDriverCrash
    ? {
        errorReason: 'GPU_DRIVER_CRASH',
        message:
          'The on-device AI engine crashed due to a GPU driver issue. Please update your GPU driver and try again.',
      }
    : {
        message:
          'The on-device AI engine stopped unexpectedly and has been reset. Please try your request again.',
      }),
})
