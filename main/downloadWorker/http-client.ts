import { askOutside, type OutsideAnswer } from '#main/node'

const MAX_REDIRECTS = 10
const SILENCE_LIMIT_MS = 30_000
/** How often it is looked for new data until the line counts as quiet. */
const SILENT_LOOKS = 10

/** Asks for files, and follows where servers send it. */
export class HttpClient {
  readonly #silenceLimitMs: number

  constructor(silenceLimitMs = SILENCE_LIMIT_MS) {
    this.#silenceLimitMs = silenceLimitMs
  }

  /** Gives the answer that isn't a redirect, whatever its status. */
  async get(
    url: URL,
    headers: Readonly<Record<string, string>>,
    signal: AbortSignal,
  ): Promise<OutsideAnswer> {
    let address = url
    for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
      const answer = await this.#send(address, headers, signal)
      const { statusCode, headers: told } = answer
      if (statusCode < 300 || statusCode > 399 || !told.location) return answer
      answer.destroy()
      const next = new URL(told.location, address)
      // Models and programs would come over a line on which anybody can change them.
      if (address.protocol === 'https:' && next.protocol !== 'https:')
        throw new Error('The server leads to an address that isn’t safe')
      address = next
    }
    throw new Error('Too many redirects')
  }

  /**
   * Ends what a server leaves without a sign of life. Looks are counted, not time: what came while this process
   * stood still is read after the first of them. Gives what ends the watch.
   */
  watch(received: () => number, end: (error: Error) => void): () => void {
    let [last, looks] = [received(), 0]
    const timer = setInterval(() => {
      const now = received()
      looks = now === last ? looks + 1 : 0
      last = now
      if (looks === SILENT_LOOKS) end(new Error('HTTP request timeout'))
    }, this.#silenceLimitMs / SILENT_LOOKS)
    return () => clearInterval(timer)
  }

  async #send(
    url: URL,
    headers: Readonly<Record<string, string>>,
    signal: AbortSignal,
  ): Promise<OutsideAnswer> {
    const quiet = new AbortController()
    const endWatch = this.watch(
      () => 0,
      (error) => quiet.abort(error),
    )
    try {
      return await askOutside(url.href, {
        // What is packed for the way has another length than the file.
        headers: { ...headers, 'Accept-Encoding': 'identity' },
        signal: AbortSignal.any([signal, quiet.signal]),
      })
    } finally {
      endWatch()
    }
  }
}
