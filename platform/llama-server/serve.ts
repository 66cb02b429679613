import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { basename, join } from 'node:path'
import { BrokenOff, Conversation } from './conversation.ts'
import { type AnswerEvent, joinEvents } from './join-events.ts'
import type { LoadedModel } from './load-model.ts'
import { log } from './log.ts'
import type { Options } from './options.ts'
import { type ChatRequest, RequestError } from './request.ts'
import { idOf, wordsOf } from './words.ts'

const bodyOf = async (request: IncomingMessage): Promise<Record<string, unknown>> => {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  return JSON.parse(Buffer.concat(chunks).toString() || '{}', (_name, value: unknown) => {
    if (typeof value === 'string' && /\p{Surrogate}/u.test(value))
      throw new Error(
        '[json.exception.parse_error.101] parse error: invalid string: surrogate without its other half',
      )
    return value
  })
}

const reply = (response: ServerResponse, status: number, body: object): void => {
  response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify(body))
}

const refuse = (response: ServerResponse, code: number, message: string, details: object): void =>
  reply(response, code, { error: { code, message, ...details } })

/** The requests of the real server that Norvanta makes. Without a model it is still loading. */
export const serve = (options: Options, model: LoadedModel | null, key: string | undefined): void => {
  const conversation = model && new Conversation(model)

  const chat = async (request: ChatRequest, response: ServerResponse): Promise<void> => {
    const gone = new AbortController()
    response.on('close', () => gone.abort())
    const events: AnswerEvent[] = []
    try {
      await conversation?.answer(
        request,
        (event) => {
          if (!request.stream) return void events.push(event)
          if (!response.headersSent) response.writeHead(200, { 'content-type': 'text/event-stream' })
          response.write(`data: ${JSON.stringify(event)}\n\n`)
        },
        gone.signal,
      )
      if (request.stream) response.end('data: [DONE]\n\n')
      else reply(response, 200, joinEvents(events))
    } catch (error) {
      if (gone.signal.aborted) return
      if (!(error instanceof BrokenOff)) throw error
      // What was said before still arrives.
      setImmediate(() => response.socket?.end())
    }
  }

  const slots = (action: string | null, body: Record<string, unknown>): object => {
    const file = join(options.slotFolder ?? '', basename(String(body.filename ?? '')))
    if (!options.slotFolder || !conversation)
      throw new RequestError(501, 'This server does not support slots action', {
        type: 'not_supported_error',
      })
    if (action === 'save') return { id_slot: 0, filename: basename(file), n_saved: conversation.save(file) }
    if (action === 'restore')
      return { id_slot: 0, filename: basename(file), n_restored: conversation.restore(file) }
    if (action === 'erase') return { id_slot: 0, n_erased: conversation.erase() }
    throw new RequestError(400, 'Invalid action')
  }

  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    if (!model) return refuse(response, 503, 'Loading model', { type: 'unavailable_error' })
    if (pathname === '/health') return reply(response, 200, { status: 'ok' })
    if (key && request.headers.authorization !== `Bearer ${key}`) {
      log('srv    operator(): unauthorized: Invalid API Key', 'W')
      return refuse(response, 401, 'Invalid API Key', { type: 'authentication_error' })
    }
    const body = await bodyOf(request)
    switch (`${request.method} ${pathname}`) {
      case 'GET /props':
        return reply(response, 200, {
          default_generation_settings: { n_ctx: model.context },
          total_slots: Number(options.slots ?? 1),
          model_path: model.path,
          modalities: { vision: model.readsImages === true, audio: false },
        })
      case 'GET /slots':
        return reply(response, 200, [conversation?.slot ?? {}])
      case 'POST /tokenize':
        return reply(response, 200, { tokens: wordsOf(String(body.content ?? '')).map(idOf) })
      case 'POST /completion':
        if (model.isMute) return refuse(response, 500, 'Compute error.', { type: 'server_error' })
        return reply(response, 200, { content: '.', stop: true, tokens_predicted: 1 })
      case 'POST /v1/chat/completions':
        return chat(body, response)
      case 'POST /slots/0':
        return reply(response, 200, slots(searchParams.get('action'), body))
      default:
        return refuse(response, 404, 'File Not Found', { type: 'not_found_error' })
    }
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      const { status, details } =
        error instanceof RequestError ? error : { status: 500, details: { type: 'server_error' } }
      if (response.headersSent) response.end()
      else refuse(response, status, error instanceof Error ? error.message : String(error), details)
    })
  })
  server.on('error', () => {
    log(
      `srv         start: couldn't bind HTTP server socket, hostname: ${options.host}, port: ${options.port}`,
      'E',
    )
    process.exit(1)
  })
  const { host = '127.0.0.1', port = '8080' } = options
  server.listen(Number(port), host, () => {
    if (model) log(`srv  llama_server: listening on http://${host}:${port}`)
  })
}
