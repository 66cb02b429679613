import type { IncomingHttpHeaders } from 'node:http'
import type { ZodType } from 'zod'
import type { Endpoint } from '#shared/cloud'
import { type Call, contentOf, jsonReply, Refusal, type Request, type Router } from '../http/index.ts'
import type { Sessions, User } from './sessions.ts'

/** The calls that only somebody who is signed in may make. */
export class UserApi {
  readonly #router: Router
  readonly #sessions: Sessions

  constructor(router: Router, sessions: Sessions) {
    this.#router = router
    this.#sessions = sessions
  }

  userOf({ authorization = '' }: IncomingHttpHeaders): User | null {
    return this.#sessions.userOf(authorization.replace(/^Bearer /i, ''))
  }

  answer<Content, Answer>(
    row: Endpoint<Content, Answer>,
    schema: ZodType<Content>,
    handler: (content: Content, user: User, params: Call['params']) => Answer | Promise<Answer>,
  ): void {
    this.take(row, (request, user, params) => handler(contentOf(request, schema), user, params))
  }

  /** For a call that carries something other than a record. */
  take<Content, Answer>(
    row: Endpoint<Content, Answer>,
    handler: (request: Request, user: User, params: Call['params']) => Answer | Promise<Answer>,
  ): void {
    this.#router.add(row, async ({ request, params }) => {
      const user = this.userOf(request.headers)
      // The client shows this status as a session that has ended.
      if (!user) throw new Refusal('Please sign in.', 403)
      return jsonReply(200, await handler(request, user, params))
    })
  }
}
