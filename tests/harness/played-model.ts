import { once } from 'node:events'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import type { PracticeModel, PracticeRule } from '../../platform/llama-server/practice-model.ts'

/** What the assistant sends to its model. */
interface ModelRequest {
  readonly messages: readonly {
    readonly role: 'system' | 'user' | 'assistant' | 'tool'
    readonly content?: unknown
  }[]
  readonly tools?: readonly { readonly function: { readonly name: string } }[]
}

type Player = (request: ModelRequest) => PracticeRule | Promise<PracticeRule>

/** What was said last: by the person, or by the tool that the model has called. */
export const lastWords = ({ messages }: ModelRequest): string => {
  const { content } = messages.at(-1) ?? {}
  return typeof content === 'string' ? content : JSON.stringify(content)
}

/** A model that the test plays: it sees every request, and says what the model does next. */
export class PlayedModel {
  /** All that came, oldest first. */
  readonly requests: ModelRequest[] = []
  /** May be another one for each part of a journey. */
  play: Player
  readonly #server: Server

  private constructor(play: Player) {
    this.play = play
    this.#server = createServer(async (request, response) => {
      const asked = (await json(request)) as ModelRequest
      this.requests.push(asked)
      response.end(JSON.stringify(await this.play(asked)))
    })
  }

  static async start(play: Player): Promise<PlayedModel> {
    const model = new PlayedModel(play)
    model.#server.listen(0, '127.0.0.1')
    await once(model.#server, 'listening')
    return model
  }

  /** The file that the model server loads. The assistant knows families of models by their names. */
  get file(): PracticeModel {
    const { port: askPort } = this.#server.address() as AddressInfo
    return { name: 'gemma-practice', rules: [{ askPort }] }
  }

  async end(): Promise<void> {
    this.#server.closeAllConnections()
    this.#server.close()
    await once(this.#server, 'close')
  }
}
