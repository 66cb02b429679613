import type { LlamaModalities } from './records.ts'

/** What isn't known of a server now stays unknown as long as it runs: a slow computer is given time. */
const ANSWER_TIMEOUT_MS = 30_000

export interface ServerProps {
  /** What the server holds, in tokens; null when it doesn't tell. */
  readonly contextSize: number | null
  readonly modalities: LlamaModalities
}

/** The first questions to a server that was just started. */
export class ServerRequests {
  readonly #url: string
  readonly #headers: Readonly<Record<string, string>>

  constructor(url: string, apiKey: string) {
    this.#url = url
    this.#headers = { authorization: `Bearer ${apiKey}`, 'content-type': 'application/json' }
  }

  /** Has the server write one word: a bad driver loads a model and then can't work with it. */
  async probeDecode(): Promise<void> {
    const response = await fetch(`${this.#url}/completion`, {
      method: 'POST',
      headers: this.#headers,
      body: JSON.stringify({ prompt: 'hi', n_predict: 1, cache_prompt: false, temperature: 0 }),
      signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS),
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
      signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS),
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
}
