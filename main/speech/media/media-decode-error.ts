type MediaDecodeCode = 'too-large' | 'too-long' | 'unsupported' | 'aborted' | 'failed'

/** Why a file can't be listened to, in words for the model and the person. */
export class MediaDecodeError extends Error {
  override readonly name = 'MediaDecodeError'
  readonly code: MediaDecodeCode

  constructor(code: MediaDecodeCode, message: string) {
    super(message)
    this.code = code
  }
}

export const transcriptionCancelled = () => new MediaDecodeError('aborted', 'Transcription was cancelled')
