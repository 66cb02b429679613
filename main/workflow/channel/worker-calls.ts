import type {
  CallProgress,
  WorkflowHostAnswer,
  WorkflowHostCall,
  WorkflowWorkerMessage,
} from '#main/workflowWorker'
import type { DesktopCall } from '../requests/index.ts'
import type { WorkflowEngine } from './workflow-engine.ts'

/** Does something on the desktop for a run, until the signal says that nobody waits for it. The run has one of its own. */
export type CarryOut<Call = DesktopCall> = (
  call: Call,
  signal: AbortSignal,
  tellProgress: (progress: CallProgress) => void,
  run: AbortSignal,
) => Promise<WorkflowHostAnswer>

/** Calls that the worker has the main process make, until it no longer waits for them. */
export class WorkerCalls {
  readonly #engine: Pick<WorkflowEngine, 'tell'>
  readonly #carryOut: CarryOut<WorkflowHostCall>
  readonly #running = new Map<string, AbortController>()

  constructor(engine: Pick<WorkflowEngine, 'tell'>, carryOut: CarryOut<WorkflowHostCall>) {
    this.#engine = engine
    this.#carryOut = carryOut
  }

  /** Carries out a call and answers it. The signal tells that the run is over. */
  async answer(
    { callbackId, call }: Extract<WorkflowWorkerMessage, { type: 'call' }>,
    over: AbortSignal,
  ): Promise<void> {
    const control = new AbortController()
    this.#running.set(callbackId, control)
    const tellProgress = (progress: CallProgress) =>
      this.#engine.tell({ type: 'call-progress', callbackId, progress })
    const signal = AbortSignal.any([over, control.signal])
    const answer = await this.#carryOut(call, signal, tellProgress, over)
    this.#running.delete(callbackId)
    this.#engine.tell({ type: 'answer-call', callbackId, answer })
  }

  cancel(callbackId: string): void {
    this.#running.get(callbackId)?.abort()
  }
}
