import type { EventEmitter } from 'node:events'
import type { PageEvent } from './page-link.ts'

/** The browser's words for what happens to a player. */
const starts = new Set(['kPlay'])
const ends = new Set(['kPause', 'kEnded', 'kWebMediaPlayerDestroyed'])

/** Tells when something on the page begins to play and when it stops, wherever in the page it is. */
export class MediaPlayers {
  readonly #emitter: EventEmitter
  readonly #playing = new Set<string>()

  constructor(emitter: EventEmitter) {
    this.#emitter = emitter
  }

  /** The page has gone, and nobody tells how its players ended. */
  forget(): void {
    for (const player of this.#playing) {
      this.#playing.delete(player)
      this.#emitter.emit('media-paused')
    }
  }

  handle({ method, params, session }: PageEvent): void {
    if (method !== 'Media.playerEventsAdded') return
    const player = `${session} ${params.playerId}`
    for (const { value } of params.events as readonly { readonly value: string }[]) {
      const { event } = JSON.parse(value) as { readonly event?: string }
      if (starts.has(event ?? '') && !this.#playing.has(player)) {
        this.#playing.add(player)
        this.#emitter.emit('media-started-playing')
      } else if (ends.has(event ?? '') && this.#playing.delete(player)) this.#emitter.emit('media-paused')
    }
  }
}
