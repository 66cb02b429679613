import { DEFAULT_SAMPLE_RATE, joinAudio } from '#shared/audio'
import { LOUDEST, UtteranceSound } from './utterance-sound.ts'
import { UNKNOWN_WORD, type VoiceModel, type VoiceRecogniser, withoutUnknownWords } from './voice-model.ts'

/** An utterance may have begun that long before its first word is found. */
const UNNOTICED_SPEECH = 2 * DEFAULT_SAMPLE_RATE

interface EarEvents<Standing> {
  /** How voice stands now. What was said belongs to the standing in which it ended. */
  standing(): Standing
  /** An utterance has ended, with the sound of it; the text may be empty. `isPart` tells that unknown words were said, too. */
  onUtterance(text: string, audio: Float32Array, standing: Standing, isPart: boolean): void
  /** The words of an utterance so far. */
  onPartial(text: string): void
  /** Nothing more is heard: the language has to be loaded anew. */
  onFailure(): void
}

/** A recogniser on the open microphone, with the sound of what it hears. */
export class Ear<Standing> {
  readonly #events: EarEvents<Standing>
  readonly #recogniser: VoiceRecogniser
  readonly #sound = new UtteranceSound()
  #isSpeaking = false
  /** How voice stood when this ear was closed in the middle of an utterance. */
  #last: Standing | undefined

  /** With phrases it hears nothing but them. */
  constructor(model: VoiceModel, phrases: readonly string[], events: EarEvents<Standing>) {
    this.#events = events
    this.#recogniser = model.createRecogniser(phrases, {
      onResult: (heard) => {
        this.#isSpeaking = false
        this.#sound.noteHeard()
        events.onUtterance(
          withoutUnknownWords(heard),
          this.#sound.take(),
          this.#last ?? events.standing(),
          heard.includes(UNKNOWN_WORD),
        )
      },
      // It answers each block of sound, also when nothing was said.
      onPartial: (heard) => {
        this.#sound.noteHeard()
        const text = withoutUnknownWords(heard)
        if (!text || this.#last !== undefined) return
        this.#isSpeaking = true
        this.#sound.noteWords()
        events.onPartial(text)
      },
      onFailure: () => events.onFailure(),
    })
  }

  /** Somebody is in the middle of an utterance. */
  get isSpeaking(): boolean {
    return this.#isSpeaking
  }

  /** Takes loudness from -32768 to 32767. The samples are gone afterwards. */
  accept(samples: Float32Array<ArrayBuffer>, sampleRate: number): void {
    this.#sound.add(samples)
    this.#recogniser.accept(samples, sampleRate)
  }

  /** Hears nothing more, but still tells what was said until now. */
  async finish(): Promise<void> {
    this.#last = this.#events.standing()
    await this.#recogniser.finish().catch(() => undefined)
    this.remove()
  }

  /** Hears nothing more, and leaves what is being said to another ear. */
  handOver(): Float32Array<ArrayBuffer> {
    this.remove()
    const heard = this.#sound.take()
    const begun = this.#isSpeaking ? heard : heard.slice(-UNNOTICED_SPEECH)
    return joinAudio([begun, this.#sound.takeAhead()]).map((sample) => sample * LOUDEST)
  }

  /** Drops what is being said. */
  remove(): void {
    this.#recogniser.remove()
  }
}
