interface AnswerForm {
  readonly isList: boolean
  /** Fields with a value, in the record or in every record of the list. */
  readonly fields: readonly string[]
}

/**
 * One call of the cloud's REST API: where it goes, what it carries and what comes back. The client and
 * the cloud that runs on this computer both read these rows, so neither can drift from the other.
 * `Request` is the body, or for calls without one the query.
 */
export interface Endpoint<Request, Answer> {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Parts after ":" are filled in by `pathOf`. */
  readonly path: string
  readonly timeoutMs: number
  /** How a query is written: like a form, without empty texts, or else as `queryStringSerialize` does. */
  readonly query?: 'form'
  /** What an answer holds at the least; one that doesn't is none. */
  readonly answer?: AnswerForm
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

/** Has only a record with these fields count as the answer. */
export const recordWith = <Request, Answer extends object>(
  row: Endpoint<Request, Answer>,
  ...fields: (keyof Answer & string)[]
): Endpoint<Request, Answer> => ({ ...row, answer: { isList: false, fields } })

/** Has only a list of records with these fields count as the answer. */
export const listWith = <Request, Entry extends object>(
  row: Endpoint<Request, Entry[]>,
  ...fields: (keyof Entry & string)[]
): Endpoint<Request, Entry[]> => ({ ...row, answer: { isList: true, fields } })

const hasFields = (record: unknown, fields: readonly string[]): boolean =>
  typeof record === 'object' &&
  record !== null &&
  fields.every((field) => ((record as Record<string, unknown>)[field] ?? null) !== null)

/**
 * Whether that can be what the cloud answered. Something on the way to it may answer in its place, such as
 * a network's own log-in page or a gateway: with a good status, but with a text or an empty record.
 */
export const isAnswerOf = ({ answer }: Endpoint<unknown, unknown>, data: unknown): boolean => {
  if (!answer) return typeof data !== 'string'
  const { isList, fields } = answer
  return isList
    ? Array.isArray(data) && data.every((entry) => hasFields(entry, fields))
    : hasFields(data, fields)
}

/** The path with its parameters filled in, each encoded. */
export const pathOf = (row: Endpoint<unknown, unknown>, params: Record<string, string> = {}): string =>
  row.path.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? ''))
