import { EventEmitter } from 'node:events'
import type { UtilityProcess } from 'electron'

/** A worker process that does nothing by itself: the test speaks for it. */
class FakeWorkerProcess<Request> extends EventEmitter {
  readonly received: Request[] = []
  killed = 0

  postMessage(message: Request): void {
    this.received.push(structuredClone(message))
  }

  kill(): boolean {
    this.killed++
    return true
  }
}

/** Stands in for the framework's `fork` and keeps every process that it gave. */
export const fakeFork = <Request>() => {
  const processes: FakeWorkerProcess<Request>[] = []
  const fork = (): UtilityProcess => {
    const process = new FakeWorkerProcess<Request>()
    processes.push(process)
    return process as unknown as UtilityProcess
  }
  /** The process that was forked last. */
  const latest = (): FakeWorkerProcess<Request> => {
    const process = processes.at(-1)
    if (!process) throw new Error('No worker was forked')
    return process
  }
  return { fork, processes, latest }
}
