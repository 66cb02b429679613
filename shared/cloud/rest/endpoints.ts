/**
 * One call of the cloud's REST API: where it goes, what it carries and what comes back. The client and
 * the cloud that runs on this computer both read these rows, so neither can drift from the other.
 * `Request` is the body, or for calls without one the query.
 */
export interface Endpoint<Request, Answer> {
  readonly method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** Parts after ":" are filled in by `pathOf`. */
  readonly path: string
  readonly timeoutMs: number
  /** How a query is written: like a form, without empty texts, or else as `queryStringSerialize` does. */
  readonly query?: 'form'
  /** Never set: it only carries the two types. */
  readonly types?: { request: Request; answer: Answer }
}

export const DEFAULT_TIMEOUT_MS = 10_000
/** Whole files travel on slow lines too. */
export const FILE_TIMEOUT_MS = 600_000

export const endpoint = <Request, Answer>(
  method: Endpoint<Request, Answer>['method'],
  path: string,
  timeoutMs = DEFAULT_TIMEOUT_MS,
): Endpoint<Request, Answer> => ({ method, path, timeoutMs })

/** The path with its parameters filled in, each encoded. */
export const pathOf = (row: Endpoint<unknown, unknown>, params: Record<string, string> = {}): string =>
  row.path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? ''))
