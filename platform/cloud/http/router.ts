import type { ZodType } from 'zod'
import type { Endpoint } from '#shared/cloud'
import { jsonReply, type Reply, type Request } from './message.ts'
import { Refusal } from './refusal.ts'

/** What one call is about: the parts of its path by name, and the request itself. */
export interface Call {
  readonly params: Readonly<Record<string, string>>
  readonly request: Request
}

type Handler = (call: Call) => Reply | Promise<Reply>

interface Route {
  readonly pattern: RegExp
  readonly methods: Map<string, Handler>
}

/** Who answers what. Every area of the cloud adds its own rows. */
export class Router {
  readonly #routes = new Map<string, Route>()

  /** A page or a file. */
  on(method: 'GET' | 'POST', path: string, handler: (request: Request) => Reply | Promise<Reply>): void {
    this.add({ method, path }, ({ request }) => handler(request))
  }

  /** A call of the REST API; its handler sees only requests that the schema lets through. */
  answer<Body, Answer>(
    row: Endpoint<Body, Answer>,
    schema: ZodType<Body>,
    handler: (body: Body) => Answer | Promise<Answer>,
  ): void {
    this.add(row, async ({ request }) => jsonReply(200, await handler(contentOf(request, schema))))
  }

  add({ method, path }: { readonly method: string; readonly path: string }, handler: Handler): void {
    const route = this.#routes.get(path) ?? { pattern: patternOf(path), methods: new Map() }
    route.methods.set(method, handler)
    this.#routes.set(path, route)
  }

  async handle(request: Request): Promise<Reply> {
    const isApi = request.path.startsWith('/api/')
    if (isApi && request.method === 'OPTIONS') return withCors(request, { status: 204 })
    const reply = await this.#reply(request)
    return isApi ? withCors(request, reply) : reply
  }

  async #reply(request: Request): Promise<Reply> {
    const { method, path } = request
    // An address that is written out comes before one with a part left open.
    const route =
      this.#routes.get(path) ?? [...this.#routes.values()].find(({ pattern }) => pattern.test(path))
    if (!route) return jsonReply(404, ['There is nothing at this address.'])
    // Whoever asks for the head gets that of the page; the server leaves out the rest.
    const handler = route.methods.get(method === 'HEAD' ? 'GET' : method)
    if (!handler) return jsonReply(405, ['This address takes other requests.'])
    try {
      return await handler({ params: paramsOf(route.pattern, path), request })
    } catch (error) {
      if (error instanceof Refusal) return jsonReply(error.status, [error.message])
      console.error(`${method} ${path} failed:`, error)
      return jsonReply(500, ['Something went wrong.'])
    }
  }
}

/** What a call carries, in its body or without one in its query, as far as the schema lets it through. */
export const contentOf = <Content>({ method, body, query }: Request, schema: ZodType<Content>): Content => {
  const hasBody = method !== 'GET' && method !== 'DELETE'
  const { data } = schema.safeParse(hasBody ? parsed(body) : Object.fromEntries(query))
  if (data === undefined) throw new Refusal('The request is incomplete.')
  return data
}

const patternOf = (path: string): RegExp => new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`)

const paramsOf = (pattern: RegExp, path: string): Record<string, string> => {
  const parts = Object.entries(pattern.exec(path)?.groups ?? {})
  try {
    return Object.fromEntries(parts.map(([name, part]) => [name, decodeURIComponent(part)]))
  } catch {
    throw new Refusal('The address is not valid.')
  }
}

/** Calls bring a token of their own and never a cookie, so pages of any origin may make them. */
const withCors = ({ headers }: Request, reply: Reply): Reply => ({
  ...reply,
  headers: {
    ...reply.headers,
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
    'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '*',
    'Access-Control-Max-Age': '600',
  },
})

const parsed = (body: Buffer): unknown => {
  try {
    return JSON.parse(body.toString('utf8'))
  } catch {
    return undefined
  }
}
