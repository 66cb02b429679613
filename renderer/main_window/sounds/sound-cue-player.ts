import type { SoundFeedbackCategory, SoundFeedbackPreferences } from '#shared/settings'
import type { SoundCue, SoundCueEvent } from '#shared/sounds'
import type { Clip } from './clips.ts'

/** A cue that comes later than this would speak of something else by now. */
const MAX_AGE_MS = 1500
const MAX_QUEUE = 4
const URGENT = 3

/** They tell that nobody is waited for any more. */
const answersOfInputNeeded: readonly SoundCue[] = [
  'workflow-resumed',
  'workflow-complete',
  'workflow-canceled',
  'action-failed',
]

const isLate = ({ timestamp }: SoundCueEvent): boolean => Date.now() - timestamp > MAX_AGE_MS

/** Plays one cue at a time, the urgent ones first. */
export class SoundCuePlayer {
  readonly #clips: ReadonlyMap<string, Clip>
  #preferences: SoundFeedbackPreferences | null = null
  #current: { readonly event: SoundCueEvent; readonly clip: Clip } | null = null
  #queue: SoundCueEvent[] = []

  constructor(clips: ReadonlyMap<string, Clip>) {
    this.#clips = clips
  }

  enqueue(event: SoundCueEvent): void {
    if (!this.#clips.has(event.cue) || isLate(event) || !this.#isWanted(event.category)) return
    if (answersOfInputNeeded.includes(event.cue)) {
      this.#queue = this.#queue.filter(({ cue }) => cue !== 'input-needed')
      if (this.#current?.event.cue === 'input-needed') this.#cut()
    }
    if (this.#current && event.priority > this.#current.event.priority) this.#cut()
    if (this.#current && event.priority === 1 && this.#current.event.priority > 1) return
    this.#queue = [...this.#queue.filter(({ priority }) => priority >= URGENT), event]
      .slice(-MAX_QUEUE)
      .sort((a, b) => b.priority - a.priority)
    this.#playNext()
  }

  stop(): void {
    this.#queue = []
    this.#cut()
  }

  updatePreferences(preferences: SoundFeedbackPreferences): void {
    this.#preferences = preferences
    this.#queue = this.#queue.filter(({ category }) => this.#isWanted(category))
    if (this.#current && !this.#isWanted(this.#current.event.category)) this.#cut()
    this.#playNext()
  }

  /** Everything is, until the main process has told otherwise. */
  #isWanted(category: SoundFeedbackCategory): boolean {
    return this.#preferences === null || (this.#preferences.enabled && this.#preferences.events[category])
  }

  #playNext(): void {
    if (this.#current) return
    this.#queue = this.#queue.filter((event) => !isLate(event))
    const event = this.#queue.shift()
    const clip = event && this.#clips.get(event.cue)
    if (!clip) return

    const playing = { event, clip }
    this.#current = playing
    // Cutting a clip makes its `play` fail, when the same clip may already play for the next cue.
    const goOn = () => {
      if (this.#current !== playing) return
      this.#current = null
      this.#playNext()
    }
    clip.onended = goOn
    clip.onerror = goOn
    clip.play().catch(goOn)
  }

  #cut(): void {
    if (!this.#current) return
    const { clip } = this.#current
    this.#current = null
    clip.onended = null
    clip.onerror = null
    clip.pause()
    clip.currentTime = 0
  }
}
