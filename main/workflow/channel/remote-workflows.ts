import { createLogger } from '#main/node'
import type { SignalRConnectionService } from '#main/shell/hub-connection'
import type { WorkflowRemoteQuestion, WorkflowRemoteStatus } from '#shared/cloud'
import { type Clock, systemClock } from '#shared/lib'
import {
  isOneOfStatuses,
  WORKFLOW_RUNNING_STATUSES,
  type WorkflowQuestion,
  type WorkflowStep,
  WorkflowTools,
} from '#shared/workflow'
import type { WorkflowEvent } from '../run/index.ts'

const logger = createLogger('[RemoteWorkflows]:')

/** Other devices needn't follow each of many statuses in a row. */
const PAUSE_MS = 250

interface RemoteParts {
  readonly hub: Pick<SignalRConnectionService, 'isConnected' | 'sendGenericEvent'>
  /** The person doesn't want other devices to take part. */
  readonly isDisabled: () => boolean
  readonly steps: () => readonly WorkflowStep[]
  readonly modelName: () => string | undefined
  readonly clock?: Clock
}

/** Shows the person's other devices how a run goes, and what it wants to know. */
export class RemoteWorkflows {
  readonly #parts: RemoteParts
  #isRunning = false
  #hasStatus = false
  #question: WorkflowQuestion | null = null
  /** It was answered while other devices couldn't hear of that, and they still show it. */
  #answeredId: string | null = null
  #isPausing = false
  #isBehind = false

  constructor(parts: RemoteParts) {
    this.#parts = parts
  }

  follow(event: WorkflowEvent): void {
    if (event.channel === 'workflow-status' || event.channel === 'workflow-error') {
      const { status, waitsFor } = event.payload
      // Whoever asked for it from another device has nothing to answer while it waits for a window.
      this.#isRunning = waitsFor !== undefined || isOneOfStatuses(WORKFLOW_RUNNING_STATUSES, status)
      this.#hasStatus = true
      this.#sendSoon()
    } else if (event.channel === 'workflow-question') {
      this.#question = event.payload
      this.#sendQuestion()
    } else if (event.channel === 'workflow-question-cleared') {
      this.#question = null
      this.#answeredId = event.payload.requestId
      this.#clearQuestion()
    }
  }

  /** For a device that has just asked, or once the connection has come back. */
  sendAgain(): void {
    if (this.#hasStatus) this.#sendStatus()
    this.#clearQuestion()
    this.#sendQuestion()
  }

  /** Another person uses this computer. */
  forget(): void {
    this.#hasStatus = false
    this.#question = null
    this.#answeredId = null
    this.#isBehind = false
  }

  #sendSoon(): void {
    this.#isBehind = true
    if (this.#isPausing) return
    this.#sendStatus()
    this.#isPausing = true
    const { clock = systemClock } = this.#parts
    clock.after(PAUSE_MS, () => {
      this.#isPausing = false
      if (this.#isBehind) this.#sendSoon()
    })
  }

  #sendStatus(): void {
    this.#isBehind = false
    const steps = this.#parts.steps()
    const status: WorkflowRemoteStatus = {
      isRunning: this.#isRunning,
      statusMessages: steps.map(({ title }) => title),
      steps: steps.map(({ id, title, status, toolName, thinking, timestamp }) => ({
        id,
        title,
        status,
        toolName,
        thinking,
        timestamp,
      })),
      modelName: this.#parts.modelName() ?? 'unknown',
      availableTools: Object.keys(WorkflowTools).filter((id) => id !== 'unknown'),
    }
    this.#send('SendWorkflowStatus', status)
  }

  #sendQuestion(): void {
    if (!this.#question) return
    const { requestId, prompt = '', fields } = this.#question
    const question: WorkflowRemoteQuestion = {
      requestId,
      prompt,
      fields: fields.map(({ extensions, options, ...field }) => ({
        ...field,
        ...(options && { options: [...options] }),
      })),
    }
    this.#send('SendWorkflowQuestion', question)
  }

  #clearQuestion(): void {
    if (this.#answeredId === null || !this.#parts.hub.isConnected) return
    this.#send('ClearWorkflowQuestion', this.#answeredId)
    this.#answeredId = null
  }

  #send(method: Parameters<SignalRConnectionService['sendGenericEvent']>[0], content: unknown): void {
    const { hub, isDisabled } = this.#parts
    if (isDisabled() || !hub.isConnected) return
    hub
      .sendGenericEvent(method, [content])
      .catch((error: unknown) => logger.warn('Failed to tell other devices of a workflow:', error))
  }
}
