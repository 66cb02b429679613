import { useAlertsStore } from '#renderer/alerts'
import { useVoiceCommandsStore } from '#renderer/speech'
import { publish } from '#shared/events'
import { i18n } from '#shared/localization'

const FIRST_RETRY_MS = 60_000
/** The longest pause between tries: a failure that lasts may take hours to mend, such as a full disk. */
const LONGEST_PAUSE_MS = 30 * 60_000

/** Asks for Whisper again after it has failed: whoever has voice start by itself never switches it off and on. */
export class WhisperRetries {
  #timer: ReturnType<typeof setTimeout> | undefined
  #pause = FIRST_RETRY_MS
  #hasFailed = false
  readonly #retry = () => {
    clearTimeout(this.#timer)
    const { isWhisperEnabled, isListening } = useVoiceCommandsStore.getState()
    if (isWhisperEnabled && isListening) publish('whisperInitialize')
    else this.#wait()
  }

  noteFailure(): void {
    // Dictation goes on without it, which has to be said only once.
    if (!this.#hasFailed && useVoiceCommandsStore.getState().isWhisperEnabled)
      useAlertsStore.getState().showWarning(i18n.t('common:dictation.unavailable'))
    this.#hasFailed = true
    window.addEventListener('online', this.#retry)
    this.#wait()
  }

  /** Forgets the failures: Whisper works, or nobody wants it any more. */
  reset(): void {
    clearTimeout(this.#timer)
    window.removeEventListener('online', this.#retry)
    this.#pause = FIRST_RETRY_MS
    this.#hasFailed = false
  }

  #wait(): void {
    clearTimeout(this.#timer)
    this.#timer = setTimeout(this.#retry, this.#pause)
    this.#pause = Math.min(2 * this.#pause, LONGEST_PAUSE_MS)
  }
}
