import type { UtilityProcess } from 'electron'
import { DownloadCancelledError } from '#main/downloads'
import type {
  GenerationParams,
  InferenceBackend,
  InferenceEvent,
  InferenceMessage,
  InferenceRequest,
} from '#main/inferenceWorker'
import { type LlamaCrashInfo, UnsupportedOSVersionError } from '#main/model-runtime/server'
import { createLogger, IsDebugMode, reportProblem } from '#main/node'
import { OwnedWorker, type WorkerExit } from '#main/shell/workers'
import { type Clock, createUUID, messageOf, systemClock, withTimeout } from '#shared/lib'
import type { LlamaEndpoint } from '#shared/models'
import type { InferenceState, InferenceStatus, InferenceStatusUpdate } from '#shared/text-tasks'
import { isForceLlamaServer } from './forced-backend.ts'
import { type ModelStartParts, startModel } from './model-start.ts'

const logger = createLogger('[InferenceChannel]:')

const WORKER_READY_LIMIT_MS = 30_000
/** A worker that was told to stop writing answers at once. */
const STOP_LIMIT_MS = 3000
const SERVER_READY_LIMIT_MS = 180_000

export type GenerationEnd = Extract<InferenceEvent, { status: 'complete' | 'stopped' | 'error' }>

interface Generation {
  readonly id: string
  readonly onEvent: (event: InferenceEvent) => void
  readonly end: (end: GenerationEnd) => void
}

/** From the request for a model until something can write with it. */
interface Preparation {
  readonly isExplicit: boolean
  readonly control: AbortController
  /** Settles as soon as the server runs. */
  readonly server: Promise<InferenceBackend | null>
  /** False without a model. */
  readonly worker: Promise<boolean>
}

interface EngineParts extends ModelStartParts {
  readonly fork: () => UtilityProcess
  /** Where it is noted how well models do. */
  readonly cacheDir: string
  readonly onStatus: (update: InferenceStatusUpdate) => void
  readonly clock?: Clock
}

/** The model server and the worker that has it write texts: both start when they are needed. */
export class InferenceEngine {
  readonly #parts: EngineParts
  readonly #clock: Clock
  readonly #worker: OwnedWorker<InferenceRequest, InferenceMessage>
  #status: InferenceStatus = 'terminated'
  /** What the worker works with. */
  #backend: InferenceBackend | null = null
  /** Whom the person had chosen by then. */
  #preferredModel: string | undefined
  #preparation: Preparation | null = null
  #initializing: { resolve: () => void; reject: (error: Error) => void } | null = null
  #generation: Generation | null = null
  #reset: Promise<unknown> = Promise.resolve()
  /** Whether the person wants it noted how well models do. */
  metricsEnabled = false

  constructor(parts: EngineParts) {
    this.#parts = parts
    this.#clock = parts.clock ?? systemClock
    this.#worker = new OwnedWorker({
      fork: parts.fork,
      terminateRequest: { type: 'terminate' },
      isReady: ({ type }) => type === 'ready',
      isTerminated: (message) => message.type === 'status' && message.update.status === 'terminated',
      readyTimeoutMs: WORKER_READY_LIMIT_MS,
      restartAttempts: 0,
      clock: this.#clock,
      onStartFailure: (error) => logger.error('Failed to fork inference worker process:', error),
      onMessage: (message) => this.#handleMessage(message),
      onExit: (exit) => this.#handleExit(exit),
      onFatalError: (type, location) =>
        reportProblem({ message: `[InferenceChannel] Worker process error: ${type} at ${location}` }),
    })
  }

  get state(): InferenceState {
    return {
      status: this.#status,
      isInitialized: this.#backend !== null,
      isPreparingModel: this.#preparation !== null,
    }
  }

  get isWorkerAlive(): boolean {
    return this.#worker.isRunning
  }

  /** False when there is no model. With `isExplicit` one may be downloaded. */
  async ensureInitialized(isExplicit: boolean): Promise<boolean> {
    if (this.#isReady && !(await this.#parts.server.isAnswering())) await this.recoverFromServerLoss()
    while (!this.#isReady) {
      const preparation = this.#preparation ?? this.#prepareAndInitialize(isExplicit)
      const { control, worker } = preparation
      // Who only looked for a model that is here may have found none.
      const isFinal = preparation.isExplicit || !isExplicit
      if ((await worker) || isFinal || control.signal.aborted) return worker
    }
    return true
  }

  /** Where the server answers, which is started if need be. A first model is downloaded. */
  async ensureLlamaServerReady(timeoutMs = SERVER_READY_LIMIT_MS): Promise<LlamaEndpoint> {
    const { server } = this.#parts
    if (server.getEndpoint() && !(await server.isAnswering())) await this.recoverFromServerLoss()
    const endpoint = await this.#startServer(true, timeoutMs)
    if (!endpoint) throw new Error('No on-device AI model is available.')
    return endpoint
  }

  /** The same with a model that is here already; null when that doesn't work in time, or is bound not to. */
  async warmLlamaServer(timeoutMs: number): Promise<LlamaEndpoint | null> {
    const { server, models } = this.#parts
    const isPossible =
      server.getEndpoint() !== null || isForceLlamaServer(process.env) || (await models.hasRuntimeModel())
    return isPossible ? this.#startServer(false, timeoutMs).catch(() => null) : null
  }

  /** Settles when the worker is free again. One at a time. */
  generate(params: GenerationParams, onEvent: (event: InferenceEvent) => void): Promise<GenerationEnd> {
    return new Promise((resolve) => {
      const id = createUUID()
      this.#generation = { id, onEvent, end: resolve }
      const { metricsEnabled: isMeasured } = this
      if (!this.#worker.postMessage({ type: 'generate', generationId: id, isMeasured, params }))
        this.#endGeneration({ status: 'error', message: 'The inference worker has ended' })
    })
  }

  /** Ends what is being written. */
  stop(): void {
    const generation = this.#generation
    if (!generation) return
    this.#worker.postMessage({ type: 'stop' })
    this.#clock.after(STOP_LIMIT_MS, () => {
      if (this.#generation === generation) this.#worker.kill()
    })
  }

  /** After the server was lost, or answers no more: the next request starts another. Tells how it ended. */
  async recoverFromServerLoss(): Promise<LlamaCrashInfo | null> {
    const { server } = this.#parts
    logger.info('llama-server unreachable — resetting so the next prompt relaunches it')
    this.#backend = null
    const crash = await server.waitForCrashInfo()
    this.#reset = server.stop().catch((error: unknown) => logger.warn('stop during recovery failed:', error))
    return crash
  }

  /** Settles when the worker has ended. The server stays for whoever else uses it. */
  async terminate(): Promise<void> {
    this.#preparation?.control.abort()
    this.#preparation = null
    this.#backend = null
    if (!this.#worker.isRunning) this.#tell({ status: 'terminated', message: 'Process already terminated' })
    await this.#worker.terminate()
  }

  /** The server may have ended since, and the person may have chosen another model. */
  get #isReady(): boolean {
    const { server, models } = this.#parts
    const { port } = server.getEndpoint() ?? {}
    const isSameServer = port !== undefined && port === this.#backend?.llamaEndpoint.port
    return isSameServer && this.#worker.isReady && models.getPreferredModelName() === this.#preferredModel
  }

  async #startServer(isExplicit: boolean, timeoutMs: number): Promise<LlamaEndpoint | null> {
    const running = this.#parts.server.getEndpoint()
    if (running) return running
    const { server } = this.#preparation ?? this.#prepareAndInitialize(isExplicit)
    const backend = await withTimeout(server, timeoutMs).catch((error: Error) => {
      if (error.message !== 'timeout') throw error
      throw new Error('Timed out waiting for the on-device AI model to start.')
    })
    return backend?.llamaEndpoint ?? null
  }

  #prepareAndInitialize(isExplicit: boolean): Preparation {
    const control = new AbortController()
    const { signal } = control
    this.#preferredModel = this.#parts.models.getPreferredModelName()
    // How an earlier server ended explains nothing of what becomes of this one.
    this.#parts.server.takeLastCrashInfo()
    const server = this.#reset.then(() => startModel(this.#parts, isExplicit, signal))
    const worker = server.then((backend) => (backend && !signal.aborted ? this.#startWorker(backend) : false))
    const preparation: Preparation = { isExplicit, control, server, worker }
    this.#preparation = preparation
    this.#tell({ status: 'initializing', message: 'Preparing model...' })
    worker.then(
      (isReady) => {
        if (signal.aborted) return
        this.#preparation = null
        if (isReady) this.#tell({ status: 'ready', message: 'Model ready' })
        else this.#tell({ status: 'terminated', message: 'No model available' })
      },
      (error: unknown) => {
        if (signal.aborted) return
        this.#preparation = null
        if (error instanceof DownloadCancelledError) {
          this.#tell({ status: 'terminated', message: 'The download of the model was cancelled' })
          return
        }
        logger.error('Initialization failed:', error)
        this.#tell({
          status: 'error',
          errorCode: error instanceof UnsupportedOSVersionError ? 'NotSupported' : 'Initialization',
          message: messageOf(error, 'Initialization failed'),
        })
      },
    )
    return preparation
  }

  async #startWorker(backend: InferenceBackend): Promise<boolean> {
    const outcome = await this.#worker.start()
    if (outcome === 'timeout') throw new Error('Worker initialization timeout')
    if (outcome !== 'ready') throw new Error('The inference worker didn’t start')
    const initialized = new Promise<void>((resolve, reject) => {
      this.#initializing = { resolve, reject }
    })
    const { metricsEnabled: isMeasured } = this
    const { cacheDir } = this.#parts
    this.#worker.postMessage({ type: 'initialize', verbose: IsDebugMode, cacheDir, isMeasured, backend })
    await initialized
    this.#backend = backend
    return true
  }

  #handleMessage(message: InferenceMessage): void {
    if (message.type === 'event') this.#receiveEvent(message.generationId, message.event)
    else if (message.type === 'status') this.#handleStatusMessage(message.update)
  }

  #receiveEvent(generationId: string, event: InferenceEvent): void {
    if (this.#generation?.id !== generationId) return
    if (event.status === 'start' || event.status === 'update') this.#generation.onEvent(event)
    else this.#endGeneration(event)
  }

  #handleStatusMessage(update: InferenceStatusUpdate): void {
    this.#status = update.status
    // Whoever prepares the model, or ends the worker, tells of these.
    if (update.status === 'ready') this.#initializing?.resolve()
    else if (update.errorCode === 'Initialization') this.#initializing?.reject(new Error(update.message))
    else if (update.status !== 'terminated') this.#tell(update)
  }

  #endGeneration(end: GenerationEnd): void {
    const generation = this.#generation
    this.#generation = null
    generation?.end(end)
  }

  #handleExit({ code, isExpected }: WorkerExit): void {
    const message = `Worker process exited unexpectedly with code: ${code}`
    this.#status = 'terminated'
    this.#backend = null
    this.#initializing?.reject(new Error(message))
    this.#endGeneration({ status: 'error', message })
    if (!isExpected) this.#tell({ status: 'error', errorCode: 'Unknown', message })
    this.#tell({ status: 'terminated', message: 'Process terminated' })
  }

  #tell(update: InferenceStatusUpdate): void {
    this.#parts.onStatus(update)
  }
}
