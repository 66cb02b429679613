import type { IncomingMessage, ServerResponse } from 'node:http'
import { json } from './http.ts'

export interface Exchange {
  readonly request: IncomingMessage
  readonly response: ServerResponse
  readonly url: URL
}

/** Answers a request, or gives false for one that isn't its own. */
export type RouteHandler = (exchange: Exchange) => Promise<boolean>

/** Answers one method of one path. */
export const route =
  (method: string, path: string, answer: (exchange: Exchange) => unknown): RouteHandler =>
  async (exchange) => {
    if (exchange.request.method !== method || exchange.url.pathname !== path) return false
    await answer(exchange)
    return true
  }

/** Makes a route that answers with what `answer` returns, as JSON. */
export const jsonRoute = (
  method: string,
  path: string,
  answer: (exchange: Exchange) => unknown,
): RouteHandler =>
  route(method, path, async (exchange) => json(exchange.response, 200, await answer(exchange)))
