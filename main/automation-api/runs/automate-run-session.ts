import type { RunReport, WorkflowChannel, WorkflowEvent } from '#main/workflow'
import type { AutomateRunRequest, ClientToolCall, ClientToolResult } from '#shared/automation'
import { type Clock, createUUID, systemClock } from '#shared/lib'
import type { AutomationStartRequest, WorkflowStep } from '#shared/workflow'
import { answerApproval, answerQuestion } from './answers.ts'

/** The longest that a run may take for which nobody says more. */
const DEFAULT_TIMEOUT_MS = 600_000
/** Calls that the model makes together reach the program together. */
const BATCH_MS = 50

export type RunHost = Pick<
  WorkflowChannel,
  'start' | 'endRun' | 'provideUserInput' | 'provideToolDecision' | 'provideToolResults'
>

/** Why a program gets its answer now. */
export type RunOutcome =
  | { readonly kind: 'ended'; readonly report: RunReport }
  | { readonly kind: 'tool-calls'; readonly calls: readonly ClientToolCall[] }

interface Waiting {
  readonly resolve: (outcome: RunOutcome) => void
  readonly reject: (error: Error) => void
  readonly stopTimer: () => void
  readonly since: number
}

/** Follows a run for the program that waits for its answer now. */
export type RunListener = (event: WorkflowEvent) => void

/** One run of another program, which may stand still while that carries out tools of its own. */
export class AutomateRunSession {
  readonly requestId = `automate-run-${createUUID()}`
  readonly resumeToken = createUUID()
  readonly startedAt = Date.now()
  readonly request: AutomateRunRequest
  readonly events: WorkflowEvent[] = []
  readonly #host: RunHost
  readonly #clock: Clock
  readonly #steps = new Map<string, WorkflowStep>()
  readonly #pending = new Map<string, ClientToolCall>()
  #unreported: readonly ClientToolCall[] = []
  #isGathering = false
  #hasBegun = false
  #listener: RunListener = () => undefined
  #report: RunReport | null = null
  #waiting: Waiting | null = null
  /** The time that is left, which stands still while nobody waits for the run. */
  #leftMs: number

  constructor(request: AutomateRunRequest, host: RunHost, clock = systemClock) {
    this.request = request
    this.#host = host
    this.#clock = clock
    this.#leftMs = request.timeoutMs ?? DEFAULT_TIMEOUT_MS
  }

  /** The assistant has taken it up. */
  get hasBegun(): boolean {
    return this.#hasBegun
  }

  get isOver(): boolean {
    return this.#report !== null
  }

  /** Whether it is a step of this run. Those of earlier turns of the conversation have ended when they are told. */
  isOwn({ id, status }: WorkflowStep): boolean {
    return status === 'running' || this.#steps.has(id)
  }

  get steps(): readonly WorkflowStep[] {
    return [...this.#steps.values()]
  }

  get pendingCalls(): readonly ClientToolCall[] {
    return [...this.#pending.values()]
  }

  /** Settles when the run is over. */
  async start(request: AutomationStartRequest): Promise<void> {
    const report = await this.#host.start(request, {
      onEvent: (event) => this.#follow(event),
      onToolCalls: (calls) => this.#gather(calls),
    })
    this.#report = report
    this.#settle(({ resolve }) => resolve({ kind: 'ended', report }))
  }

  /** Waits until the run is over, or calls tools of the program. */
  next(listener: RunListener): Promise<RunOutcome> {
    this.#listener = listener
    if (this.#report) return Promise.resolve({ kind: 'ended', report: this.#report })
    return new Promise((resolve, reject) => {
      const stopTimer = this.#clock.after(this.#leftMs, () => this.#giveUp())
      this.#waiting = { resolve, reject, stopTimer, since: this.#clock.now() }
      if (!this.#isGathering) this.#tellCalls()
    })
  }

  /** The model reads those that it waits for. The others are asked for again. */
  takeResults(results: readonly ClientToolResult[]): void {
    const wanted = results.filter(({ id }) => this.#pending.delete(id))
    this.#unreported = this.pendingCalls
    if (wanted.length > 0) this.#host.provideToolResults(this.requestId, wanted)
  }

  /** Ends the run with all that it does. Whoever waits is told why. */
  end(reason?: string): Promise<void> {
    if (reason !== undefined) this.#settle(({ reject }) => reject(new Error(reason)))
    return this.#host.endRun(this.requestId)
  }

  #giveUp(): void {
    const { timeoutMs = DEFAULT_TIMEOUT_MS } = this.request
    void this.end(`Automate run timed out after ${timeoutMs}ms`)
  }

  /** An outcome is taken once. */
  #settle(take: (waiting: Waiting) => void): void {
    const waiting = this.#waiting
    if (!waiting) return
    this.#waiting = null
    waiting.stopTimer()
    this.#leftMs -= this.#clock.now() - waiting.since
    take(waiting)
  }

  #follow(event: WorkflowEvent): void {
    if (event.channel === 'workflow-status' && event.payload.status === 'planning') this.#hasBegun = true
    if (this.request.include?.events) this.events.push(event)
    if (event.channel === 'workflow-steps')
      for (const step of event.payload.changed) if (this.isOwn(step)) this.#steps.set(step.id, step)
    this.#listener(event)
    if (event.channel === 'workflow-question') {
      const answer = answerQuestion(event.payload, this.request)
      if (answer) this.#host.provideUserInput(answer)
      else void this.end()
    } else if (event.channel === 'workflow-tool-approval') {
      const decisions = answerApproval(event.payload, this.request)
      if (decisions) this.#host.provideToolDecision(decisions)
    }
  }

  #gather(calls: readonly ClientToolCall[]): void {
    for (const call of calls) this.#pending.set(call.id, call)
    this.#unreported = [...this.#unreported, ...calls]
    if (this.#isGathering) return
    this.#isGathering = true
    this.#clock.after(BATCH_MS, () => {
      this.#isGathering = false
      this.#tellCalls()
    })
  }

  #tellCalls(): void {
    const calls = this.#unreported
    if (calls.length === 0) return
    this.#settle(({ resolve }) => {
      this.#unreported = []
      resolve({ kind: 'tool-calls', calls })
    })
  }
}
