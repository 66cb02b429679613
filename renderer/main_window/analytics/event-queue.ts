import type { ApiResult } from '#shared/cloud'

const maxQueueSize = 100
const batchSize = 10

interface EventQueueParts<Event> {
  readonly storageKey: string
  sendOne(event: Event): Promise<ApiResult>
  sendBatch(events: Event[]): Promise<ApiResult>
}

/** Events of one kind, oldest first. They outlast the window in its local storage. */
export class EventQueue<Event> {
  readonly #parts: EventQueueParts<Event>
  #events: Event[] = []

  constructor(parts: EventQueueParts<Event>) {
    this.#parts = parts
  }

  get size(): number {
    return this.#events.length
  }

  /** Throws when what is stored can't be read. */
  load(): void {
    const text = localStorage.getItem(this.#parts.storageKey)
    const stored: unknown = text === null ? [] : JSON.parse(text)
    if (!Array.isArray(stored)) throw new Error('Not a list')
    // What was queued before the window had loaded is newer.
    this.#keep([...stored, ...this.#events])
  }

  add(event: Event): void {
    this.#keep([...this.#events, event])
    this.#store()
  }

  /** Sends batch after batch for as long as the service takes them. What it doesn't take stays. */
  async flush(isOnline: () => boolean): Promise<void> {
    const { sendOne, sendBatch } = this.#parts
    while (isOnline()) {
      const batch = this.#events.slice(0, batchSize)
      const [first, ...others] = batch
      if (first === undefined) return
      const { resultType } = await (others.length > 0 ? sendBatch(batch) : sendOne(first))
      if (resultType !== 'Ok') return
      this.#keep(this.#events.filter((event) => !batch.includes(event)))
      this.#store()
    }
  }

  #keep(events: Event[]): void {
    this.#events = events.slice(-maxQueueSize)
  }

  #store(): void {
    try {
      localStorage.setItem(this.#parts.storageKey, JSON.stringify(this.#events))
    } catch (error) {
      console.error('Failed to save analytics queue to storage:', error)
    }
  }
}
