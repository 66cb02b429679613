import { Semaphore } from 'es-toolkit/promise'
import type { DocumentJob } from '#main/documentWorker'
import { IdleReleaseTimer } from '#main/shell/workers'
import { unlessAborted } from '#shared/lib'
import { DocumentProcess, type DocumentProcessParts } from './document-process.ts'

/** Each may take a good deal of memory. */
const MAX_PROCESSES = 3
const IDLE_MS = 30_000

/**
 * Reads and makes documents, tables and pictures apart from everything else: whatever a file does to the program
 * that opens it costs only the call that wanted it. Several are handled side by side.
 */
export class DocumentProcesses {
  readonly #parts: DocumentProcessParts
  readonly #places = new Semaphore(MAX_PROCESSES)
  #idle: DocumentProcess[] = []
  readonly #release: IdleReleaseTimer

  constructor(parts: DocumentProcessParts) {
    this.#parts = parts
    this.#release = new IdleReleaseTimer({
      release: () => this.#endIdle(),
      isBusy: () => false,
      delayMs: IDLE_MS,
      clock: parts.clock,
    })
  }

  /** Fails with a text for the model, or with the signal's reason. */
  async run(job: DocumentJob, signal: AbortSignal): Promise<unknown> {
    const place = this.#places.acquire()
    await unlessAborted(signal, place)
    if (signal.aborted) {
      void place.then(() => this.#places.release())
      throw signal.reason
    }
    const process = this.#idle.pop() ?? new DocumentProcess(this.#parts)
    try {
      return await process.run(job, signal)
    } finally {
      if (process.isRunning) this.#idle.push(process)
      this.#release.schedule()
      this.#places.release()
    }
  }

  #endIdle(): void {
    for (const process of this.#idle.splice(0)) void process.end()
  }
}
