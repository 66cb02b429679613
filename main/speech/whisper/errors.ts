/** Nobody needs the server any more that was about to start. */
export class WhisperServerStartCancelledError extends Error {
  override readonly name = 'WhisperServerStartCancelledError'

  constructor() {
    super('whisper-server start was cancelled before launch')
  }
}

/** No build of the server runs on this version of macOS. */
export class UnsupportedWhisperOSVersionError extends Error {
  override readonly name = 'UnsupportedWhisperOSVersionError'
  readonly requiredVersion: string

  constructor(requiredVersion: string) {
    super(`Unsupported macOS version: whisper-server requires macOS ${requiredVersion} or later.`)
    this.requiredVersion = requiredVersion
  }
}
