import type { HeardSpeech } from '#shared/automation'
import { type Clock, createUUID, systemClock } from '#shared/lib'

/** A command that runs so soon after somebody spoke was said. */
const COMMAND_CORRELATION_MS = 3000

/** How the person is listened to, as other programs see it. */
export interface AutomateSpeechState {
  readonly listening: boolean
  readonly dictationMode: boolean
  readonly paused: boolean
  readonly captureOnly: boolean
}

export const SPEECH_EVENT_TYPES = ['partial', 'final', 'dictation', 'command', 'status'] as const
export type SpeechEventType = (typeof SPEECH_EVENT_TYPES)[number]

export interface AutomateSpeechEvent {
  readonly id: string
  readonly timestamp: number
  readonly type: SpeechEventType
  readonly source: HeardSpeech['source']
  readonly text?: string
  readonly isFinal: boolean
  readonly dictationMode: boolean
  readonly command?: { readonly name: string; readonly output: string }
  readonly status?: AutomateSpeechState
}

type Listener = (event: AutomateSpeechEvent) => void

/** Hands on what is said, and how the panel listens. */
export class AutomateSpeechHub {
  readonly #clock: Clock
  readonly #listeners = new Set<Listener>()
  #state: AutomateSpeechState = { listening: false, dictationMode: false, paused: false, captureOnly: false }
  #lastSpeech = Number.NEGATIVE_INFINITY

  constructor(clock = systemClock) {
    this.#clock = clock
  }

  get state(): AutomateSpeechState {
    return this.#state
  }

  observe(listener: Listener): () => void {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  updateState(changes: Partial<AutomateSpeechState>): void {
    const state = { ...this.#state, ...changes }
    if (JSON.stringify(state) === JSON.stringify(this.#state)) return
    this.#state = state
    this.#emit(this.statusEvent())
  }

  statusEvent(): AutomateSpeechEvent {
    return this.#event({ type: 'status', source: 'voice', isFinal: true, status: this.#state })
  }

  recordSpeech({ type, source, text: said }: HeardSpeech): void {
    const text = said.trim()
    if (!text) return
    this.#lastSpeech = this.#clock.now()
    this.#emit(this.#event({ type, source, text, isFinal: type !== 'partial' }))
  }

  /** Commands of other origin aren't told. */
  recordCommand(name: string, output: string): void {
    const isSpoken = this.#clock.now() - this.#lastSpeech <= COMMAND_CORRELATION_MS
    if (this.#state.listening && isSpoken)
      this.#emit(this.#event({ type: 'command', source: 'voice', isFinal: true, command: { name, output } }))
  }

  /** Settles when the state is as wanted, or with false when the time is over. */
  waitForState(isWanted: (state: AutomateSpeechState) => boolean, timeoutMs: number): Promise<boolean> {
    if (isWanted(this.#state)) return Promise.resolve(true)
    return new Promise((resolve) => {
      const finish = (isReached: boolean) => {
        stopTimer()
        end()
        resolve(isReached)
      }
      const stopTimer = this.#clock.after(timeoutMs, () => finish(false))
      const end = this.observe(() => {
        if (isWanted(this.#state)) finish(true)
      })
    })
  }

  #event(more: Omit<AutomateSpeechEvent, 'id' | 'timestamp' | 'dictationMode'>): AutomateSpeechEvent {
    return { id: createUUID(), timestamp: Date.now(), ...more, dictationMode: this.#state.dictationMode }
  }

  #emit(event: AutomateSpeechEvent): void {
    for (const listener of [...this.#listeners])
      try {
        listener(event)
      } catch {
        // A program that has gone keeps no other from hearing it.
      }
  }
}
