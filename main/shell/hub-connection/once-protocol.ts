import { type HubMessage, type ILogger, JsonHubProtocol, MessageType } from '@microsoft/signalr'

/** No hub repeats what it said so many messages ago. */
const MAX_REMEMBERED = 1000

/**
 * The hub's protocol on one connection, for a client that does each thing once: a hub or a network may repeat a message,
 * and a text would be typed twice. Whoever wants an answer gives each message an id of its own, by which a repeated one is
 * told from the same text sent again. Messages without an id are always taken: older hubs send none.
 */
export class OnceProtocol extends JsonHubProtocol {
  readonly #taken = new Set<string>()

  override parseMessages(input: string, logger: ILogger): HubMessage[] {
    return super.parseMessages(input, logger).filter((message) => {
      if (message.type !== MessageType.Invocation || !message.invocationId) return true
      return this.#take(message.invocationId)
    })
  }

  /** False for an id that was here before. */
  #take(id: string): boolean {
    if (this.#taken.has(id)) return false
    this.#taken.add(id)
    for (const oldest of this.#taken) {
      if (this.#taken.size <= MAX_REMEMBERED) break
      this.#taken.delete(oldest)
    }
    return true
  }
}
