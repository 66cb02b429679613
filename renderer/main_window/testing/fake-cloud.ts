import { ApiResult, type Endpoint, RestClient } from '#shared/cloud'

interface CloudCall<Request = unknown> {
  readonly content: Request
  readonly params: Record<string, string>
}

/** An answer, a whole result, or the function that gives one of them. */
type Reply<Request, Answer> =
  | Answer
  | ApiResult<Answer>
  | ((call: CloudCall<Request>) => Answer | ApiResult<Answer> | Promise<Answer | ApiResult<Answer>>)

const isResult = (answer: unknown): answer is ApiResult =>
  typeof answer === 'object' && answer !== null && 'resultType' in answer

/** A cloud for tests of the windows: rows answer as they were told last, and all others are silent. */
export class FakeCloud {
  readonly #calls: [row: object, call: CloudCall][] = []
  readonly #replies = new Map<object, unknown>()

  constructor() {
    const answer = async (row: object, content: object, params: Record<string, string> = {}) => {
      const call = { content, params }
      this.#calls.push([row, call])
      if (!this.#replies.has(row)) return ApiResult.NoResponse()
      const reply = this.#replies.get(row)
      const data = await (typeof reply === 'function' ? reply(call) : reply)
      return isResult(data) ? data : ApiResult.Ok(data)
    }
    RestClient.prototype.call = answer as RestClient['call']
  }

  answer<Request, Answer>(row: Endpoint<Request, Answer>, reply: Reply<Request, Answer>): this {
    this.#replies.set(row, reply)
    return this
  }

  /** From now on nobody answers. */
  silence(): void {
    this.#replies.clear()
  }

  callsOf<Request, Answer>(row: Endpoint<Request, Answer>): CloudCall<Request>[] {
    return this.#calls.flatMap(([called, call]) => (called === row ? [call as CloudCall<Request>] : []))
  }
}
