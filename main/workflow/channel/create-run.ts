import type { LlamaServerManager } from '#main/model-runtime/server'
import { createLogger } from '#main/node'
import type { AiHistorySession } from '#shared/ai-history'
import { type Clock, systemClock } from '#shared/lib'
import type { AutomationStartRequest, WorkflowDeviceSettings, WorkflowStartRequest } from '#shared/workflow'
import { type RunFollower, type RunReport, type WorkflowEvents, WorkflowRun } from '../run/index.ts'
import type { WorkflowEngine } from './workflow-engine.ts'

const logger = createLogger('[WorkflowChannel]:')

export interface NewRunParts {
  readonly engine: Pick<WorkflowEngine, 'modelName'>
  readonly events: WorkflowEvents
  readonly server: Pick<LlamaServerManager, 'holdInteractive'>
  readonly history: {
    getSession(id: string): AiHistorySession | undefined
    upsertSession(session: AiHistorySession): Promise<unknown>
    /** Unless the person has deleted it. */
    updateSession(session: AiHistorySession): Promise<unknown>
  }
  readonly startSession: (request: WorkflowStartRequest) => AiHistorySession | null
  /** How the person wants the assistant of this computer. */
  readonly deviceSettings: () => WorkflowDeviceSettings
  readonly onRunClosed: (report: RunReport) => void
  readonly clock?: Clock
}

/** A program that only wants the model's answers has no place in the person's windows, conversations and history. */
export const isShownToPeople = ({ agentMode }: AutomationStartRequest): boolean => agentMode !== 'model'

/** Makes a run of what somebody asks for. It keeps to what the person has set, whoever asks. */
export const createRun = (
  parts: NewRunParts,
  asked: AutomationStartRequest,
  follower?: RunFollower,
): WorkflowRun => {
  const { engine, events, server, history, deviceSettings, clock = systemClock } = parts
  const isShown = isShownToPeople(asked)
  const request = { ...deviceSettings(), ...asked }
  const run = new WorkflowRun(request, {
    tell: events.tellerFor(isShown, follower),
    holdModel: () => server.holdInteractive(),
    startSession: (wish) => (isShown ? parts.startSession(wish) : null),
    saveSession: (session, isStored) => {
      // People may have renamed, marked or deleted it meanwhile.
      const { title, favorite, lastViewedAt } = history.getSession(session.id) ?? session
      const current = { ...session, title, favorite, lastViewedAt }
      const saved = isStored ? history.updateSession(current) : history.upsertSession(current)
      saved.catch((error: unknown) => logger.error('Failed to persist workflow history:', error))
    },
    modelName: () => engine.modelName,
    onToolCalls: (calls) => follower?.onToolCalls(calls),
    now: () => clock.now(),
  })
  void run.closed.then((report) => {
    if (report.hasBegun) parts.onRunClosed(report)
  })
  return run
}
