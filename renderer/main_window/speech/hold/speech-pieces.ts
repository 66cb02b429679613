import { DEFAULT_SAMPLE_RATE, joinAudio } from '#shared/audio'

const LOUDEST = 32_768
/** In samples, as all lengths here. */
const FRAME = DEFAULT_SAMPLE_RATE / 20
const SHORTEST = 6 * DEFAULT_SAMPLE_RATE
/** Nobody speaks so long without a breath; more than this no model takes at once. */
const LONGEST = 25 * DEFAULT_SAMPLE_RATE
/** How many quiet frames are a pause. Fluent speakers make only short ones, which do once a piece is long. */
const PAUSE = 8
const SHORT_PAUSE = 3
const LONG = 10 * DEFAULT_SAMPLE_RATE
/** Beside the loudest sound so far. Even quiet words are louder. */
const QUIET = 0.08

const levelOf = (frame: Float32Array): number =>
  Math.sqrt(frame.reduce((sum, sample) => sum + sample * sample, 0) / frame.length)

/**
 * Cuts speech where somebody pauses. Each piece can be written down while they go on, so that little is left
 * to do in the end.
 */
export class SpeechPieces {
  #frames: Float32Array[] = []
  #levels: number[] = []
  readonly #next = new Float32Array(FRAME)
  #filled = 0

  /** Takes loudness from -32768 to 32767, and gives a piece from -1 to 1 when one is complete. */
  add(samples: Float32Array): Float32Array | null {
    let piece: Float32Array | null = null
    for (const sample of samples) {
      this.#next[this.#filled++] = sample / LOUDEST
      if (this.#filled === FRAME) piece = this.#addFrame() ?? piece
    }
    return piece
  }

  /** Everything that is in no piece yet. */
  rest(): Float32Array {
    const rest = joinAudio([...this.#frames.splice(0), this.#next.subarray(0, this.#filled)])
    this.#levels = []
    this.#filled = 0
    return rest
  }

  #addFrame(): Float32Array | null {
    this.#frames.push(this.#next.slice())
    this.#levels.push(levelOf(this.#next))
    this.#filled = 0
    const length = this.#frames.length * FRAME
    const isPause = () => {
      const limit = Math.max(...this.#levels) * QUIET
      return this.#levels.slice(length < LONG ? -PAUSE : -SHORT_PAUSE).every((level) => level < limit)
    }
    if (length >= SHORTEST && isPause()) return this.#cut(this.#frames.length)
    return length >= LONGEST ? this.#cut(this.#quietest()) : null
  }

  /** Somewhere near the end, most likely between two words. */
  #quietest(): number {
    const from = Math.floor(this.#levels.length * 0.75)
    const late = this.#levels.slice(from)
    return from + late.indexOf(Math.min(...late)) + 1
  }

  #cut(frames: number): Float32Array {
    this.#levels.splice(0, frames)
    return joinAudio(this.#frames.splice(0, frames))
  }
}
