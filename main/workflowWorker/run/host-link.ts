import type { ClientToolCall, ClientToolResult } from '#shared/automation'
import { createUUID, PendingRequests } from '#shared/lib'
import type {
  WorkflowQuestion,
  WorkflowQuestionAnswer,
  WorkflowToolApproval,
  WorkflowToolDecision,
} from '#shared/workflow'
import type {
  CallProgress,
  WorkflowHostAnswer,
  WorkflowHostCall,
  WorkflowHostCalls,
  WorkflowWorkerEvent,
  WorkflowWorkerMessage,
} from '../protocol.ts'

interface CallOptions {
  readonly signal: AbortSignal
  readonly onProgress?: (progress: CallProgress) => void
}

/** Whoever puts a file in the place of another must know that this one has gone, also when the run is stopped meanwhile. */
const waitedFor: ReadonlySet<keyof WorkflowHostCalls> = new Set(['put-into-trash'])

/** Asks the main process and the person, and gives the answers to whoever waits for them. */
export class HostLink {
  readonly #post: (message: WorkflowWorkerMessage) => void
  readonly #calls = new PendingRequests<WorkflowHostAnswer | null>()
  readonly #followers = new Map<string, (progress: CallProgress) => void>()
  readonly #questions = new PendingRequests<WorkflowQuestionAnswer | null>()
  readonly #approvals = new PendingRequests<readonly WorkflowToolDecision[] | null>()
  readonly #toolCalls = new PendingRequests<ClientToolResult | null>()

  constructor(post: (message: WorkflowWorkerMessage) => void) {
    this.#post = post
  }

  tell(event: WorkflowWorkerEvent): void {
    this.#post({ type: 'event', event })
  }

  /** Fails with the error of the main process, or with the signal's reason, which ends the call there too. */
  async call<Name extends keyof WorkflowHostCalls>(
    { signal, onProgress }: CallOptions,
    name: Name,
    ...args: Parameters<WorkflowHostCalls[Name]>
  ): Promise<ReturnType<WorkflowHostCalls[Name]>> {
    signal.throwIfAborted()
    const callbackId = createUUID()
    const giveUp = () => {
      this.#post({ type: 'cancel-call', callbackId })
      return null
    }
    const answer = this.#calls.wait(callbackId, waitedFor.has(name) ? undefined : { signal, giveUp })
    if (onProgress) this.#followers.set(callbackId, onProgress)
    this.#post({ type: 'call', callbackId, call: { name, args } as unknown as WorkflowHostCall })
    const settled = await answer
    this.#followers.delete(callbackId)
    if (!settled) throw signal.reason
    if (!settled.success) throw new Error(settled.error || `The request "${name}" failed`)
    return settled.result as ReturnType<WorkflowHostCalls[Name]>
  }

  settleCall(callbackId: string, answer: WorkflowHostAnswer): void {
    this.#calls.settle(callbackId, answer)
  }

  tellProgress(callbackId: string, progress: CallProgress): void {
    this.#followers.get(callbackId)?.(progress)
  }

  async ask(
    signal: AbortSignal,
    question: Omit<WorkflowQuestion, 'requestId' | 'timestamp'>,
  ): Promise<WorkflowQuestionAnswer> {
    signal.throwIfAborted()
    const requestId = `user_input_${createUUID()}`
    const answers = this.#questions.wait(requestId, { signal, giveUp: () => null })
    this.tell({ type: 'question', question: { ...question, requestId, timestamp: Date.now() } })
    const settled = await answers
    if (!settled) throw signal.reason
    return settled
  }

  settleQuestion(answer: WorkflowQuestionAnswer): void {
    this.#questions.settle(answer.requestId, answer)
  }

  /** Has whoever asked for the run make a call of one of their tools. */
  async callClientTool(
    signal: AbortSignal,
    name: string,
    args: ClientToolCall['arguments'],
  ): Promise<ClientToolResult> {
    signal.throwIfAborted()
    const id = `client_tool_${createUUID()}`
    const result = this.#toolCalls.wait(id, { signal, giveUp: () => null })
    this.tell({ type: 'client-tool-calls', calls: [{ id, name, arguments: args }] })
    const settled = await result
    if (!settled) throw signal.reason
    return settled
  }

  settleToolCalls(results: readonly ClientToolResult[]): void {
    for (const result of results) this.#toolCalls.settle(result.id, result)
  }

  /** One decision for each call, as far as the person has decided. */
  async approve(
    signal: AbortSignal,
    approval: Omit<WorkflowToolApproval, 'requestId' | 'timestamp'>,
  ): Promise<readonly WorkflowToolDecision[]> {
    signal.throwIfAborted()
    const requestId = `tool_approval_${createUUID()}`
    const decisions = this.#approvals.wait(requestId, { signal, giveUp: () => null })
    this.tell({ type: 'tool-approval', approval: { ...approval, requestId, timestamp: Date.now() } })
    const settled = await decisions
    if (!settled) throw signal.reason
    return settled
  }

  /** A second decision, or one for another approval, changes nothing. */
  settleApproval(requestId: string, decisions: readonly WorkflowToolDecision[]): void {
    this.#approvals.settle(requestId, decisions)
  }
}
