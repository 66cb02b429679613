/** Nobody needs the server any more that was about to start. */
export class WhisperServerStartCancelledError extends Error {
  override readonly name = 'WhisperServerStartCancelledError'

  constructor() {
    super('whisper-server start was cancelled before launch')
  }
}
