import { createLogger } from '#main/node'
import type { ChunkProgress } from '#shared/text-tasks'
import type { GenerationClient } from './records.ts'
import { logRequest } from './request-log.ts'

const logger = createLogger('[chunkedGeneration]:')

/** How a long text is worked through, in tokens. */
export interface ChunkedOptions {
  readonly systemPrompt?: string
  readonly temperature?: number
  readonly verbose?: boolean
  readonly maxNewTokens?: number
}

/** The message is for the log. */
export type ChunkStep = ChunkProgress & { readonly message: string }

export interface PieceRequest {
  /** How the log calls what was used for it, and how it calls the piece itself. */
  readonly label: string
  readonly name: string
  readonly prompt: string
  readonly systemPrompt?: string
  readonly maxNewTokens: number
  readonly onToken?: (text: string) => void
}

/** Has the model write for one piece of a long text after another. */
export class PieceWriter {
  readonly #client: GenerationClient
  readonly #options: ChunkedOptions
  readonly #shouldAbort: () => boolean
  /** The server knows these from the last request, unless somebody else came between. */
  #lastSystemPrompt: string | undefined

  constructor(client: GenerationClient, options: ChunkedOptions, shouldAbort = () => false) {
    this.#client = client
    this.#options = options
    this.#shouldAbort = shouldAbort
  }

  /** Null when it was aborted meanwhile. Half a text in the middle of a long one is a failure. */
  async write(request: PieceRequest): Promise<string | null> {
    const { label, name, prompt, systemPrompt, maxNewTokens, onToken } = request
    const { temperature, verbose = false } = this.#options
    if (verbose) logger.debug(name)
    const result = await this.#client.generate({
      prompt,
      ...(systemPrompt !== undefined && { systemPrompt }),
      genConfig: { maxNewTokens, ...(temperature !== undefined && { temperature }) },
      callbacks: {
        ...(onToken && { onToken }),
        onError: (message) => logger.error(`${name} error:`, message),
      },
    })
    if (this.#shouldAbort()) return null
    if (result.interruption !== undefined) throw new Error(result.interruption)
    const isShared = systemPrompt !== undefined && systemPrompt === this.#lastSystemPrompt
    logRequest(label, result, isShared ? systemPrompt : '')
    this.#lastSystemPrompt = systemPrompt
    return result.text
  }
}
