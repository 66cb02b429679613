import type { UtilityProcess } from 'electron'
import { type Clock, systemClock } from '#shared/lib'

const RESTART_ATTEMPTS = 10
const RESTART_DELAY_MS = 3000
/** How long a worker may take to put its things in order before it is ended by force. */
export const TERMINATION_TIMEOUT = 60_000

/** How a start went: "exit" and "timeout" came before the worker was ready. */
export type StartOutcome = 'ready' | 'exit' | 'timeout' | 'failed'

export interface WorkerExit {
  /** Missing when the worker was given up before it had ended. */
  readonly code?: number
  /** Somebody asked for it, or the worker ended by itself in good order. */
  readonly isExpected: boolean
  /** It didn't end in time after it was asked to. */
  readonly isForced?: boolean
  /** Which restart in a row follows; none after an expected exit, and none once all failed. */
  readonly restart?: number
}

export interface OwnedWorkerOptions<Request, Message> {
  readonly fork: () => UtilityProcess
  /** Asks the worker to put its things in order. Without it the worker is ended at once. */
  readonly terminateRequest?: Request
  readonly isReady: (message: Message) => boolean
  /** Tells that a worker is done and waits to be ended; without it the worker ends by itself. */
  readonly isTerminated?: (message: Message) => boolean
  /** A worker that isn't ready by then is ended and started again. */
  readonly readyTimeoutMs?: number
  /** How long it may take to put its things in order, before it is ended by force. */
  readonly terminationTimeoutMs?: number
  /** How many crashes in a row bring a new worker; ten unless given. */
  readonly restartAttempts?: number
  readonly clock?: Clock
  /** After every fork, also that of a restart. */
  readonly onStart?: () => void
  readonly onStartFailure: (error: unknown) => void
  readonly onMessage: (message: Message) => void
  /** Once for every `onStart`, and before the next one. */
  readonly onExit: (exit: WorkerExit) => void
  /** The worker is about to crash; its exit follows. */
  readonly onFatalError?: (type: string, location: string) => void
}

/** The life of one process. */
class Run {
  readonly process: UtilityProcess
  isReady = false
  isTerminating = false
  wasKilled = false
  readonly started: Promise<StartOutcome>
  readonly ended: Promise<void>
  settleStart: (outcome: StartOutcome) => void = () => undefined
  settleEnd: () => void = () => undefined
  cancelTimer: () => void = () => undefined

  constructor(process: UtilityProcess) {
    this.process = process
    this.started = new Promise((resolve) => {
      this.settleStart = resolve
    })
    this.ended = new Promise((resolve) => {
      this.settleEnd = resolve
    })
  }

  kill(): void {
    this.wasKilled = true
    this.process.kill()
  }

  /** Also ends a process that hangs so badly that it doesn't take the signal of `kill`. */
  forceEnd(): void {
    const { pid } = this.process
    this.kill()
    if (pid === undefined) return
    try {
      process.kill(pid, 'SIGKILL')
    } catch {
      // It has ended by itself.
    }
  }

  end(): void {
    this.cancelTimer()
    this.settleStart('exit')
    this.settleEnd()
  }
}

/**
 * A worker process with one owner. It is started again 3 s after it crashed, but only so many times in a row;
 * once it was ready the count begins anew. Whatever a former process still says or does never touches the
 * one that took its place.
 */
export class OwnedWorker<Request, Message> {
  readonly #options: OwnedWorkerOptions<Request, Message>
  readonly #clock: Clock
  #run: Run | null = null
  #restartAttempts = 0
  #cancelRestart: () => void = () => undefined

  constructor(options: OwnedWorkerOptions<Request, Message>) {
    this.#options = options
    this.#clock = options.clock ?? systemClock
  }

  /** From the fork until it ends or is asked to. */
  get isRunning(): boolean {
    return this.#run !== null && !this.#run.isTerminating
  }

  get isReady(): boolean {
    return this.isRunning && this.#run?.isReady === true
  }

  /** Restarts since it was last ready. */
  get restartAttempts(): number {
    return this.#restartAttempts
  }

  /** Gives it all its restarts back. */
  forgetRestarts(): void {
    this.#restartAttempts = 0
  }

  /** Starts the worker unless it runs. A former one that is still ending doesn't hold this up. */
  start(): Promise<StartOutcome> {
    if (this.#run && this.isRunning) return this.#run.started
    this.#cancelRestart()
    if (this.#run) this.#giveUp(this.#run, false)
    return this.#fork()
  }

  /** False when there is no worker to take it. */
  postMessage(message: Request): boolean {
    if (!this.#run || !this.isRunning) return false
    this.#run.process.postMessage(message)
    return true
  }

  /** Ends a worker that hangs. It counts as a crash, so a restart follows. */
  kill(): void {
    this.#run?.forceEnd()
  }

  /** Settles when the worker has ended, by force if need be. No restart follows. */
  async terminate(): Promise<void> {
    this.#cancelRestart()
    const run = this.#run
    if (!run) return
    if (!run.isTerminating) {
      run.isTerminating = true
      run.cancelTimer()
      const { terminateRequest, terminationTimeoutMs = TERMINATION_TIMEOUT } = this.#options
      if (terminateRequest === undefined) run.kill()
      else run.process.postMessage(terminateRequest)
      run.cancelTimer = this.#clock.after(terminationTimeoutMs, () => {
        run.forceEnd()
        if (this.#run === run) this.#giveUp(run, true)
        run.end()
      })
    }
    await run.ended
  }

  #fork(): Promise<StartOutcome> {
    const { fork, readyTimeoutMs, onStart, onStartFailure, onFatalError } = this.#options
    let process: UtilityProcess
    try {
      process = fork()
    } catch (error) {
      onStartFailure(error)
      return Promise.resolve('failed')
    }
    const run = new Run(process)
    this.#run = run
    if (readyTimeoutMs !== undefined)
      run.cancelTimer = this.#clock.after(readyTimeoutMs, () => {
        run.settleStart('timeout')
        run.kill()
      })
    process.on('message', (message: Message) => this.#receive(run, message))
    process.on('error', (type, location) => {
      if (this.#run === run) onFatalError?.(type, location)
    })
    process.on('exit', (code) => this.#handleExit(run, code))
    onStart?.()
    return run.started
  }

  #receive(run: Run, message: Message): void {
    const { isReady, isTerminated, onMessage } = this.#options
    if (run.isTerminating && isTerminated?.(message)) run.process.kill()
    if (this.#run !== run) return
    if (!run.isTerminating && isReady(message)) {
      run.cancelTimer()
      run.isReady = true
      this.#restartAttempts = 0
      run.settleStart('ready')
    }
    onMessage(message)
  }

  #handleExit(run: Run, code: number | undefined): void {
    run.end()
    if (this.#run !== run) return
    this.#run = null
    const isExpected = run.isTerminating || (!run.wasKilled && !code)
    const { restartAttempts = RESTART_ATTEMPTS } = this.#options
    const mayRestart = !isExpected && this.#restartAttempts < restartAttempts
    if (mayRestart) {
      this.#restartAttempts++
      this.#cancelRestart = this.#clock.after(RESTART_DELAY_MS, () => void this.#fork())
    }
    this.#options.onExit({ code, isExpected, ...(mayRestart && { restart: this.#restartAttempts }) })
  }

  /** The process still has to end, but nobody listens to it any more. */
  #giveUp(run: Run, isForced: boolean): void {
    this.#run = null
    run.settleStart('exit')
    this.#options.onExit({ isExpected: true, isForced })
  }
}
