import { createLogger } from '#main/node'
import type { AiHistorySession } from '#shared/ai-history'
import type { WorkflowStartRequest } from '#shared/workflow'
import { beforeLastRun, type Conversation, newConversation, withUnheardGoal } from './conversation.ts'
import { conversationOf } from './restore.ts'

const logger = createLogger('[WorkflowChannel]:')

interface KeptSessions {
  ensureLoaded(): Promise<unknown>
  getSession(id: string): AiHistorySession | undefined
}

interface FollowedRun {
  readonly request: Pick<WorkflowStartRequest, 'goal'>
  /** The conversation that the run leaves once it is over; null when it never began. */
  readonly conversation: Promise<Conversation | null>
}

/** The conversation with which the next run can go on. */
export class LastConversation {
  readonly #history: KeptSessions
  #last: Promise<Conversation | null> = Promise.resolve(null)

  constructor(history: KeptSessions) {
    this.#history = history
  }

  /** The conversation that a run belongs to: a new one unless it is to follow an earlier one. */
  async resume({
    continuation,
    retry,
    continueFromSessionId: sessionId,
    projectId,
  }: WorkflowStartRequest): Promise<Conversation> {
    const last = await this.#last
    if (sessionId && sessionId !== last?.session?.id) {
      await this.#history.ensureLoaded()
      const session = this.#history.getSession(sessionId)
      if (session) return conversationOf(session)
      logger.warn('continueFromSessionId not found in history:', sessionId)
      return newConversation(projectId)
    }
    if (!last || !continuation) return newConversation(projectId)
    return retry ? beforeLastRun(last) : last
  }

  /** From now on the run's own conversation is the last one, with the one before it as its beginning. */
  follow({ request, conversation }: FollowedRun, before: Conversation): void {
    this.#last = conversation.then((left) => left ?? withUnheardGoal(before, request.goal))
  }

  /**
   * Nobody goes on any more with a conversation that the person has deleted, even if its last run isn't over yet.
   * Without ids it is whichever there is.
   */
  forget(sessionIds: readonly string[] | null = null): void {
    if (sessionIds)
      this.#last = this.#last.then((last) =>
        last?.session && sessionIds.includes(last.session.id) ? null : last,
      )
    else this.#last = Promise.resolve(null)
  }
}
