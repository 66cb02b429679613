import { createLogger } from '#main/node'
import type { ScheduledTask, ScheduledTaskRun } from '#shared/schedule'
import type { AiHistoryService } from './ai-history-service.ts'

const logger = createLogger('[EventCommunicationService]:')

export type FindRunBySession = (
  sessionId: string,
) => Promise<{ readonly task: ScheduledTask; readonly run: ScheduledTaskRun } | null>

const describe = ({ task, run }: NonNullable<Awaited<ReturnType<FindRunBySession>>>): string =>
  `task "${task.name}" (${task.id}), run ${run.id} status=${run.status} fired=${new Date(run.firedAt).toISOString()}`

/**
 * Tells the log of sessions that a window looked for in vain, each once: somebody may miss the answer of a scheduled
 * task, and only the log still knows what became of it.
 */
export class MissingSessions {
  readonly #history: AiHistoryService
  readonly #findRun: FindRunBySession
  readonly #told = new Set<string>()

  constructor(history: AiHistoryService, findRun: FindRunBySession) {
    this.#history = history
    this.#findRun = findRun
  }

  async note(id: string): Promise<void> {
    if (this.#told.has(id)) return
    this.#told.add(id)
    const { length } = await this.#history.ensureLoaded()
    const user = this.#history.getCurrentUserId() ?? 'none (signed out)'
    const context = `user=${user}, ${length} session(s) in history`
    const found = await this.#findRun(id)
    if (!found) logger.warn(`AI history session ${id} not found (${context})`)
    else if (found.run.status === 'success')
      logger.warn(
        `AI history session ${id} is missing for a successful run — pruned by retention, deleted, or recorded under another account: ${describe(found)} (${context})`,
      )
    else
      logger.info(
        `AI history session ${id} was never persisted — a run that doesn't complete a tool call is not saved: ${describe(found)} (${context})`,
      )
  }
}
