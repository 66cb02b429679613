import type { Clipboard, UtilityProcess } from 'electron'
import type { Operation, OutputTransport } from '#main/control/output'
import type {
  ClipboardOperation,
  KeyboardOperation,
  KeyboardResult,
  KeyboardWorkerMessage,
  KeyboardWorkerRequest,
} from '#main/keyboardWorker'
import { createLogger, reportProblem } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import { OwnedWorker, type WorkerExit } from '#main/shell/workers'
import { type Clock, messageOf, systemClock } from '#shared/lib'
import { FailureReports } from './failure-reports.ts'
import { HangWatch } from './hang-watch.ts'
import { HeldKeysNote } from './held-keys-note.ts'
import { InputPermission, type InputSystem } from './input-permission.ts'
import { KeyRescue } from './key-rescue.ts'
import { KeysDown } from './keys-down.ts'
import { StatusReports } from './status-reports.ts'

const READY_TIMEOUT_MS = 10_000
/** The application waits little longer for its end, and somebody else has to let go of the keys by then. */
const TERMINATION_TIMEOUT_MS = 1000
const REVIVAL_INTERVAL_MS = 30_000
const MAX_RESTARTS = 10
const PERMISSION_LOOK_MS = 2000
const logger = createLogger('[KeyboardWorkerChannel]:')

const isClipboardOperation = (operation: Operation): operation is ClipboardOperation =>
  operation.type === 'copy' || operation.type === 'clear-clipboard'
/** Ways in which a start can end. */
const startFailures: Readonly<Record<string, string>> = {
  exit: 'Keyboard worker exited before signalling readiness',
  timeout: 'Keyboard worker initialization timeout',
}
/** Without the system's permission each of the others would open the system's settings once more. */
const needsNoPermission: readonly Operation['type'][] = ['abort-typing', 'focus-app-window', 'release-all']

interface ChannelServices extends InputSystem {
  readonly fork: () => UtilityProcess
  readonly windows: ConstructorParameters<typeof StatusReports>[0]
  readonly clipboard: Pick<Clipboard, 'writeText'>
  /** Outlives the application when it is killed. */
  readonly heldKeysFile: ConstructorParameters<typeof HeldKeysNote>[0]
  readonly clock?: Clock
}

/**
 * Owns the keyboard worker: keeps it running, passes it what anybody asks for, and sees to it that no key
 * stays down when it dies.
 */
export class KeyboardWorkerChannel implements OutputTransport {
  readonly #services: ChannelServices
  readonly #clock: Clock
  readonly #worker: OwnedWorker<KeyboardWorkerRequest, KeyboardWorkerMessage>
  readonly #status: StatusReports
  readonly #failures: FailureReports
  readonly #permission: InputPermission
  readonly #keysDown = new KeysDown()
  readonly #rescue: KeyRescue
  readonly #note: HeldKeysNote
  readonly #hangWatch: HangWatch
  /** Settles when the keys of the last crash are up, or given up. */
  #rescued: Promise<void> = Promise.resolve()
  readonly #resultListeners = new Set<(result: KeyboardResult) => void>()
  #lastInitAttemptAt = 0
  #stopPermissionLook: (() => void) | null = null
  /** From a termination until somebody starts it again. */
  #isTerminating = false

  constructor(services: ChannelServices) {
    this.#services = services
    this.#clock = services.clock ?? systemClock
    this.#rescue = new KeyRescue(services.fork, this.#clock)
    this.#note = new HeldKeysNote(services.heldKeysFile)
    this.#keysDown.recall(this.#note.read())
    this.#hangWatch = new HangWatch(
      {
        ask: () => this.#worker.postMessage({ type: 'are-you-there' }),
        onHang: () => this.#endHungWorker(),
      },
      this.#clock,
    )
    this.#status = new StatusReports(services.windows)
    this.#failures = new FailureReports(this.#clock)
    this.#permission = new InputPermission(services, this.#clock)
    this.#worker = new OwnedWorker<KeyboardWorkerRequest, KeyboardWorkerMessage>({
      fork: () => services.fork().once('spawn', () => logger.info('Keyboard worker process spawned')),
      terminateRequest: { type: 'terminate' },
      isReady: ({ type }) => type === 'ready',
      readyTimeoutMs: READY_TIMEOUT_MS,
      terminationTimeoutMs: TERMINATION_TIMEOUT_MS,
      clock: this.#clock,
      onStart: () => this.#followStart(),
      onStartFailure: (error) =>
        reportProblem({
          id: 'keyboard-worker-channel-init-error',
          message: '[KeyboardWorkerChannel] Failed to fork keyboard worker process',
          error,
          extra: { code: 'Initialization' },
        }),
      onMessage: (message) => this.#receive(message),
      onExit: (exit) => this.#handleExit(exit),
      onFatalError: (type, location) =>
        reportProblem({
          id: 'keyboard-worker-channel-error',
          message: `[KeyboardWorkerChannel] Keyboard worker process error: ${type} at ${location}`,
          extra: { code: 'Unknown', type, location },
        }),
    })
  }

  /** Starts the worker unless one runs. Fails when it isn't ready in time, or ends before. */
  async initialize(): Promise<void> {
    this.#isTerminating = false
    const failure = startFailures[await this.#worker.start()]
    if (failure) throw new Error(failure)
  }

  initializeListeners(): void {
    handleIpcInvoke('keyboard-status-get', () => ({
      status: this.#status.hasReportedUnavailable ? 'unavailable' : 'ready',
      isRecovering: this.#isRecovering,
      reason: this.#status.reportedReason,
    }))
  }

  postMessage(operation: Operation): boolean {
    if (isClipboardOperation(operation)) {
      void this.#writeClipboard(operation)
      return true
    }
    if (!this.#worker.isReady) {
      this.#drop(operation)
      return false
    }
    // Keys that are down must go up in any case.
    const mustPass = operation.type === 'release-keys' && this.hasKeysDown
    if (!mustPass && !needsNoPermission.includes(operation.type) && !this.#checkPermission()) return false
    this.#keysDown.asked(operation)
    this.#followKeys()
    const isPosted = this.#worker.postMessage(operation)
    if (operation.type === 'release-all') this.#hangWatch.hurry()
    return isPosted
  }

  onResult(listener: (result: KeyboardResult) => void): () => void {
    this.#resultListeners.add(listener)
    return () => this.#resultListeners.delete(listener)
  }

  /** Whether a key would stay down if the application ended now. */
  get hasKeysDown(): boolean {
    return this.#keysDown.all.length > 0
  }

  /** Those keys, by the names by which they were asked for. */
  get downKeys(): readonly string[] {
    return this.#keysDown.all
  }

  /** Settles when the worker has ended and no key is down any more, also when it had crashed before. */
  async terminateProcess(): Promise<void> {
    if (this.#worker.isRunning) {
      this.#isTerminating = true
      this.#status.forget()
    }
    this.#hangWatch.stop()
    this.#stopPermissionLook?.()
    this.#stopPermissionLook = null
    await this.#worker.terminate()
    await this.#rescued
    await this.#note.update(this.#keysDown.staying)
  }

  get #isRecovering(): boolean {
    return this.#worker.restartAttempts < MAX_RESTARTS
  }

  #followStart(): void {
    logger.info('Initializing keyboard worker process...')
    this.#lastInitAttemptAt = this.#clock.now()
    const isRestart = this.#worker.restartAttempts > 0
    // It runs already: this only tells how that goes.
    void this.#worker.start().then((outcome) => {
      const failure = startFailures[outcome]
      if (isRestart && failure) logger.error('Failed to restart keyboard worker:', failure)
      if (outcome !== 'timeout') return
      logger.error('Worker initialization timeout')
      reportProblem({
        id: 'keyboard-worker-channel-init-timeout',
        message: '[KeyboardWorkerChannel] Keyboard worker initialization timeout',
        extra: { code: 'InitializationTimeout', timeoutMs: READY_TIMEOUT_MS },
      })
    })
  }

  #receive(message: KeyboardWorkerMessage): void {
    this.#hangWatch.heard()
    if (message.type === 'ready') {
      logger.info('Keyboard worker is ready')
      this.#hangWatch.start()
      this.#releaseStrandedKeys()
      this.#status.workerRecovered()
    } else if (message.type === 'result') {
      this.#keysDown.answered(message)
      this.#followKeys()
      this.#tell(message)
    }
  }

  #followKeys(): void {
    this.#rescue.follow(this.hasKeysDown)
    void this.#note.update(this.#keysDown.staying)
  }

  /** Ends a worker that hangs. That counts as a crash: the keys go up, and another worker follows. */
  #endHungWorker(): void {
    logger.error('Keyboard worker does not answer any more and is started again')
    reportProblem({
      id: 'keyboard-worker-channel-hung',
      message: '[KeyboardWorkerChannel] Keyboard worker does not answer',
    })
    this.#worker.kill()
  }

  #tell(result: KeyboardResult): void {
    this.#failures.report(result)
    for (const listener of this.#resultListeners) listener(result)
  }

  /** In case the worker that was made for it didn't get to it. */
  #releaseStrandedKeys(): void {
    const keys = this.#keysDown.all
    if (keys.length === 0) return
    this.#keysDown.forget()
    logger.info('Releasing keys stranded by a worker restart:', keys)
    this.#worker.postMessage({ type: 'release-keys', keys })
  }

  #handleExit({ code, isExpected, isForced, restart }: WorkerExit): void {
    if (isForced) logger.warn('Termination timed out, force killing process')
    else logger.info(`Worker exited with code ${code}`)
    this.#hangWatch.stop()
    const { unanswered } = this.#keysDown
    if (isExpected) this.#worker.forgetRestarts()
    // It lets go of everything before it ends, unless it hangs or crashes over that.
    if (isExpected && !isForced && !code) {
      this.#keysDown.forget()
      this.#followKeys()
    } else {
      this.#keysDown.closeRequests()
      this.#rescued = this.#releaseAtOnce(this.#keysDown.all).catch((error: unknown) =>
        reportProblem({ message: 'Keys may be left down', error }),
      )
    }
    // Whoever waits for these would wait for ever.
    for (const operationId of unanswered) this.#tell({ type: 'result', operationId, success: false })
    if (isExpected) return
    if (restart !== undefined) {
      logger.warn(`Restarting keyboard worker (attempt ${restart}/${MAX_RESTARTS})...`)
      return
    }
    logger.error(
      `Max restart attempts (${MAX_RESTARTS}) reached. Will retry on the next keyboard or mouse request.`,
    )
    this.#status.forget()
    this.#status.unavailable(false)
    reportProblem({
      id: 'keyboard-worker-channel-max-restart-attempts',
      message: '[KeyboardWorkerChannel] Max restart attempts reached',
    })
  }

  async #releaseAtOnce(keys: readonly string[]): Promise<void> {
    if (keys.length === 0) return
    const isReleased = await this.#rescue.release(keys)
    // A worker that is ready by now has released them itself, and may hold others.
    if (isReleased && !this.#worker.isReady) this.#keysDown.forget()
    this.#followKeys()
  }

  #checkPermission(): boolean {
    const isThere = this.#permission.hasInputPermissionNow()
    if (!isThere) {
      this.#status.unavailable(false, 'permission')
      // Whoever grants it is told that keys work again, without having to try one.
      this.#stopPermissionLook ??= this.#clock.after(PERMISSION_LOOK_MS, () => {
        this.#stopPermissionLook = null
        this.#checkPermission()
      })
    } else if (this.#status.reportedReason === 'permission') this.#status.recovered()
    return isThere
  }

  #drop(operation: KeyboardOperation): void {
    this.#failures.noteDrop(operation.type)
    if (this.#isTerminating) return
    if (operation.type !== 'release-all') this.#status.unavailable(this.#isRecovering)
    this.#ensureWorker()
  }

  /** Brings it back although it was given up, but not with every request. */
  #ensureWorker(): void {
    if (this.#worker.isRunning || this.#clock.now() - this.#lastInitAttemptAt < REVIVAL_INTERVAL_MS) return
    logger.info('No keyboard worker running, re-initializing on demand...')
    this.#worker.forgetRestarts()
    this.initialize().catch((error: unknown) =>
      logger.error('On-demand keyboard worker initialization failed:', error),
    )
  }

  async #writeClipboard(operation: ClipboardOperation): Promise<void> {
    const { operationId, type: messageType } = operation
    const result = { type: 'result', ...(operationId !== undefined && { operationId }), messageType } as const
    try {
      await this.#services.clipboard.writeText(operation.type === 'copy' ? operation.content : '')
      this.#tell({ ...result, success: true })
    } catch (error) {
      this.#tell({ ...result, success: false, error: messageOf(error) })
    }
  }
}
