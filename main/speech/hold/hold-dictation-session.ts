import type { DictationContext } from '#main/speech/rewrite'
import type { AccessibilityElement } from '#shared/accessibility'
import { type Clock, createUUID } from '#shared/lib'
import { joinTranscriptSegments } from '#shared/speech'
import { HeardSound } from './heard-sound.ts'

/** After the release, the panel tells within this time that more is coming. */
const NEXT_SIGN_MS = 5000
/** Nobody has spoken for so long: something lies on the keys. */
const SILENCE_MS = 180_000

/** Where the text belongs. Both are found out while the person speaks. */
interface Place {
  readonly target: Promise<AccessibilityElement | null>
  readonly context: Promise<DictationContext | null>
}

/** One dictation, from its first word until all that was said has become text. */
export class HoldDictationSession {
  readonly id = createUUID()
  readonly place: Place
  readonly sound = new HeardSound()
  /** Settles when nothing more comes. */
  readonly ended: Promise<void>
  /** The microphone, in a line. */
  diagnostics: string | undefined
  /** Somebody did something else meanwhile, and may have gone elsewhere. */
  isInterrupted = false
  /** Something that was said couldn't be written down, or never came. */
  isIncomplete = false
  /** So far, without what is still on its way from sound to text. */
  spokenWords = 0
  /** Nobody wants its text any more. */
  isDropped = false
  readonly #clock: Clock
  readonly #onSilence: () => void
  readonly #pieces: Promise<string>[] = []
  #releasedAt: number | null = null
  #stopTimer: () => void
  #isEnded = false
  #end: () => void = () => undefined

  constructor(place: Place, clock: Clock, onSilence: () => void) {
    this.place = place
    this.#clock = clock
    this.#onSilence = onSilence
    this.#stopTimer = clock.after(SILENCE_MS, onSilence)
    this.ended = new Promise((resolve) => {
      this.#end = resolve
    })
  }

  /** Null while the keys are held. */
  get releasedAt(): number | null {
    return this.#releasedAt
  }

  get isEnded(): boolean {
    return this.#isEnded
  }

  /** A piece may still be on its way from sound to text; the order is that of speaking. */
  add(piece: Promise<string>): void {
    this.#pieces.push(piece)
    void piece.then((text) => {
      if (!text.trim() || this.#releasedAt !== null) return
      this.#stopTimer()
      this.#stopTimer = this.#clock.after(SILENCE_MS, this.#onSilence)
    })
  }

  release(isInterrupted: boolean): void {
    this.isInterrupted = isInterrupted
    this.#releasedAt = this.#clock.now()
    this.keepWaiting()
  }

  /** More is coming, however long that takes. */
  keepWaiting(): void {
    if (this.#releasedAt === null) return
    this.#stopTimer()
    this.#stopTimer = this.#clock.after(NEXT_SIGN_MS, () => {
      this.isIncomplete = true
      this.end()
    })
  }

  end(): void {
    this.#stopTimer()
    this.#releasedAt ??= this.#clock.now()
    this.#isEnded = true
    this.#end()
  }

  /** All that was said, as it continues a text. */
  async text(): Promise<string> {
    return joinTranscriptSegments(await Promise.all(this.#pieces))
  }
}
