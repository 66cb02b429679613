import type { Clock } from '#shared/lib'
import type { LlamaModalities } from './records.ts'

/** How long the answer to a question that costs nothing may take. */
const SHORT_TIMEOUT_MS = 5000
const PROBE_TIMEOUT_MS = 30_000
const HEALTH_INTERVAL_MS = 250

export const wait = (clock: Clock, ms: number): Promise<void> =>
  new Promise((resolve) => clock.after(ms, resolve))

export interface ServerProps {
  /** What the server holds, in tokens; null when it doesn't tell. */
  readonly contextSize: number | null
  readonly modalities: LlamaModalities
}

/** The first questions to a server that was just started. */
export class ServerRequests {
  readonly #url: string
  readonly #headers: Readonly<Record<string, string>>
  readonly #clock: Clock

  constructor(host: string, port: number, apiKey: string, clock: Clock) {
    this.#url = `http://${host}:${port}`
    this.#headers = { authorization: `Bearer ${apiKey}`, 'content-type': 'application/json' }
    this.#clock = clock
  }

  /** False when the server isn't ready in time; it ends early when nobody waits any more. */
  async waitForReady(timeoutMs: number, isOver: () => boolean): Promise<boolean> {
    const deadline = this.#clock.now() + timeoutMs
    while (!isOver()) {
      if (await this.isHealthy()) return true
      if (this.#clock.now() >= deadline) return false
      await wait(this.#clock, HEALTH_INTERVAL_MS)
    }
    return false
  }

  /** Has the server write one word: a bad driver loads a model and then can't work with it. */
  async probeDecode(): Promise<void> {
    const response = await fetch(`${this.#url}/completion`, {
      method: 'POST',
      headers: this.#headers,
      body: JSON.stringify({ prompt: 'hi', n_predict: 1, cache_prompt: false, temperature: 0 }),
      signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
    })
    if (!response.ok) throw new Error(`decode probe HTTP ${response.status}`)
    const { error } = (await response.json()) as { error?: unknown }
    if (error !== undefined)
      throw new Error(`decode probe error: ${typeof error === 'string' ? error : JSON.stringify(error)}`)
  }

  /** Fails when the server doesn't answer. */
  async readProps(): Promise<ServerProps> {
    const response = await fetch(`${this.#url}/props`, {
      headers: this.#headers,
      signal: AbortSignal.timeout(SHORT_TIMEOUT_MS),
    })
    if (!response.ok) throw new Error(`/props answered ${response.status}`)
    const props = (await response.json()) as {
      readonly default_generation_settings?: { readonly n_ctx?: unknown }
      readonly n_ctx?: unknown
      readonly modalities?: { readonly vision?: unknown; readonly audio?: unknown }
    }
    const context = Math.floor(Number(props.default_generation_settings?.n_ctx ?? props.n_ctx))
    return {
      contextSize: context > 0 ? context : null,
      modalities: { vision: props.modalities?.vision === true, audio: props.modalities?.audio === true },
    }
  }

  /** Servers answer this also while they write. */
  async isHealthy(): Promise<boolean> {
    try {
      const response = await fetch(`${this.#url}/health`, { signal: AbortSignal.timeout(SHORT_TIMEOUT_MS) })
      return response.ok && ((await response.json()) as { status?: unknown }).status === 'ok'
    } catch {
      return false
    }
  }
}
