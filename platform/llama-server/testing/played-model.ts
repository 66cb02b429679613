import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import type { PracticeRule } from '../practice-model.ts'
import type { ChatRequest, Message } from '../request.ts'

type Answer = PracticeRule | Promise<PracticeRule>

/** A request as the model server got it, with what a test most often asks of it. */
export interface PlayedRequest extends ChatRequest {
  readonly messages: readonly Message[]
  /** What the last message says. */
  readonly last: string
}

const textOf = (message: Message | undefined): string =>
  typeof message?.content === 'string' ? message.content : JSON.stringify(message?.content ?? '')

/** Plays the model in a test: `answer` decides what it does with each request. Its port goes into a practice model. */
export const playModel = async (answer: (request: PlayedRequest) => Answer) => {
  const requests: PlayedRequest[] = []
  const server = createServer(async (incoming, response) => {
    const { messages = [], ...more } = (await json(incoming)) as ChatRequest
    const request = { ...more, messages, last: textOf(messages.at(-1)) }
    requests.push(request)
    const rule = await answer(request)
    response.end(JSON.stringify(rule))
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  return {
    askPort: (server.address() as AddressInfo).port,
    requests,
    close: () => {
      server.closeAllConnections()
      server.close()
    },
  }
}
