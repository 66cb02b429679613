import type { UtilityProcess } from 'electron'
import type { DocumentJob, DocumentWorkerMessage, DocumentWorkerRequest } from '#main/documentWorker'
import { createLogger } from '#main/node'
import { OwnedWorker } from '#main/shell/workers'
import { type Clock, systemClock } from '#shared/lib'

const logger = createLogger('[DocumentProcess]:')

const READY_LIMIT_MS = 30_000
const JOB_LIMIT_MS = 120_000
const MEMORY_LOOK_INTERVAL_MS = 250
const MAX_MEMORY_BYTES = 1500 * 1024 * 1024

export interface DocumentProcessParts {
  readonly fork: () => UtilityProcess
  /** What a process takes of the computer's memory, by its id. */
  readonly memoryBytesOf: (pid: number) => number
  readonly clock?: Clock
}

/** One process for documents, with one job at a time. A job that has to be ended takes the process with it. */
export class DocumentProcess {
  readonly #parts: DocumentProcessParts
  readonly #clock: Clock
  readonly #worker: OwnedWorker<DocumentWorkerRequest, DocumentWorkerMessage>
  #process: UtilityProcess | null = null
  /** It takes a moment to end, and must get no other job meanwhile. */
  #isGivenUp = false
  #settle: (message: DocumentWorkerMessage) => void = () => undefined

  constructor(parts: DocumentProcessParts) {
    this.#parts = parts
    this.#clock = parts.clock ?? systemClock
    this.#worker = new OwnedWorker<DocumentWorkerRequest, DocumentWorkerMessage>({
      fork: () => {
        this.#process = parts.fork()
        return this.#process
      },
      isReady: ({ type }) => type === 'ready',
      readyTimeoutMs: READY_LIMIT_MS,
      restartAttempts: 0,
      clock: this.#clock,
      onStartFailure: (error) => logger.error('Failed to create the process for documents', error),
      onMessage: (message) => {
        if (message.type !== 'ready') this.#settle(message)
      },
      onExit: () => this.#fail('The document could not be handled: it may be damaged, or too large.'),
    })
  }

  /** False once a job has taken the process with it. */
  get isRunning(): boolean {
    return this.#worker.isRunning && !this.#isGivenUp
  }

  /** Fails with a text for the model, or with the signal's reason. */
  async run(job: DocumentJob, signal: AbortSignal): Promise<unknown> {
    const answer = new Promise<DocumentWorkerMessage>((resolve) => {
      this.#settle = resolve
    })
    const end = (reason: string) => {
      this.#fail(reason)
      this.#isGivenUp = true
      this.#worker.kill()
    }
    const abort = () => end('The call was stopped.')
    signal.addEventListener('abort', abort, { once: true })
    let stopWatching: () => void = () => undefined
    const stopTimer = this.#clock.after(JOB_LIMIT_MS, () =>
      end('The document takes too long, so that was given up. A smaller one may work.'),
    )
    const watchMemory = () => {
      const { pid } = this.#process ?? {}
      if (pid !== undefined && this.#parts.memoryBytesOf(pid) > MAX_MEMORY_BYTES)
        end('The document needs more memory than it may take, so that was given up. A smaller one may work.')
      else stopWatching = this.#clock.after(MEMORY_LOOK_INTERVAL_MS, watchMemory)
    }
    try {
      if ((await this.#worker.start()) !== 'ready') end('The process for documents did not start.')
      signal.throwIfAborted()
      watchMemory()
      this.#worker.postMessage(job)
      const message = await answer
      signal.throwIfAborted()
      if (message.type === 'done') return message.result
      throw new Error(message.type === 'failed' ? message.message : 'The document could not be handled.')
    } finally {
      stopTimer()
      stopWatching()
      signal.removeEventListener('abort', abort)
    }
  }

  end(): Promise<void> {
    return this.#worker.terminate()
  }

  #fail(message: string): void {
    this.#settle({ type: 'failed', message })
  }
}
