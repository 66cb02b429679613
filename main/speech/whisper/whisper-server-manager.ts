import {
  describeCrash,
  type LeftoverServer,
  type ServerEnd,
  type ServerProcess,
  type SpawnServer,
  spawnServer,
} from '#main/model-runtime/process'
import { createLogger, isStillHealthy } from '#main/node'
import type { WhisperEndpoint } from '#main/whisperWorker/server'
import { type Clock, systemClock } from '#shared/lib'
import type { WhisperBackendInfo } from '#shared/speech'
import { UnsupportedWhisperOSVersionError, WhisperServerStartCancelledError } from './errors.ts'
import { type LaunchedServer, launchWhisperServer, type WhisperLaunchPlan } from './launch.ts'
import type { WhisperCrashInfo, WhisperLaunchCandidate, WhisperServerConfig } from './records.ts'

const logger = createLogger('[WhisperServerManager]')

/** The application waits no longer for its end. */
const KILL_AT_QUIT_AFTER_MS = 1000
const KILL_HANGING_AFTER_MS = 500

export interface WhisperServerManagerOptions {
  readonly leftover: LeftoverServer
  readonly platform: NodeJS.Platform
  readonly env: Readonly<Partial<Record<string, string>>>
  readonly clock?: Clock
  readonly spawn?: SpawnServer
}

/** One start, with all builds that it tries. */
interface Start {
  readonly endpoint: Promise<WhisperEndpoint>
  isCancelled: boolean
}

const noteOf = ({ process, endpoint, args }: LaunchedServer) => {
  // Systems write unusual letters of paths their own way.
  const mark = args.slice(args.indexOf('--host'), args.indexOf('-l')).join(' ')
  return { pid: process.pid ?? 0, url: urlOf(endpoint), mark }
}

const urlOf = ({ host, port }: WhisperEndpoint): string => `http://${host}:${port}`

const isCpuBuild = ({ accelerator }: WhisperLaunchCandidate): boolean => accelerator === 'cpu'

/** Owns the one `whisper-server` of this computer. Whoever needs it asks for a running one. */
export class WhisperServerManager {
  readonly #options: WhisperServerManagerOptions
  #start: Start | null = null
  #running: LaunchedServer | null = null
  /** Also while it isn't ready yet. */
  #process: ServerProcess | null = null
  #active: WhisperLaunchPlan | null = null
  #isQuitting = false
  /** Better builds crashed on their graphics card in this run of Norvanta. */
  #minStartIndex = 0
  #lastCrashInfo: WhisperCrashInfo | null = null

  constructor(options: WhisperServerManagerOptions) {
    this.#options = options
  }

  /** Starts the server unless it runs with this model. While one starts, everybody gets that one. */
  async ensureStarted(config: WhisperServerConfig): Promise<WhisperEndpoint> {
    // A start that was cancelled still has a process to end.
    while (this.#start?.isCancelled) await this.#start.endpoint.catch(() => undefined)
    const running = this.isRunning ? this.#running : null
    if (running?.plan.config.modelPath === config.modelPath) {
      if (await isStillHealthy(urlOf(running.endpoint))) return running.endpoint
      // Unless it has ended meanwhile, or somebody else has noticed.
      if (this.#running === running) this.#endHanging(running)
    }
    if (this.#start) return this.#start.endpoint
    if (config.candidates.length === 0)
      throw new Error('[WhisperServerManager] ensureStarted called with no launch candidates')
    return this.#begin(config)
  }

  /** Ends the server, and a start that is under way. */
  async stop(): Promise<void> {
    const start = this.#start
    if (start) start.isCancelled = true
    await this.#killProcess()
    await start?.endpoint.catch(() => undefined)
  }

  /** The application ends, and the server with it. */
  async quit(): Promise<void> {
    this.#isQuitting = true
    if (this.#start) this.#start.isCancelled = true
    await this.#killProcess(KILL_AT_QUIT_AFTER_MS)
  }

  /** Null while no server is ready. */
  getEndpoint(): WhisperEndpoint | null {
    return this.isRunning ? (this.#running?.endpoint ?? null) : null
  }

  /** The server answers. False once it has ended, whoever ended it. */
  get isRunning(): boolean {
    return this.#running?.process.isAlive === true
  }

  /** Also while the server starts, and until it has really ended. */
  get isProcessAlive(): boolean {
    return this.#process?.isEnded === false
  }

  /** The build and processor on which the server runs, or ran last. */
  getActiveBackendInfo(): Omit<WhisperBackendInfo, 'modelId'> {
    if (!this.#active) return { flavorId: null, accelerator: 'unknown', cpuFallback: false }
    const { candidate, isOnCpu } = this.#active
    return {
      flavorId: candidate.flavorId,
      accelerator: isOnCpu ? 'cpu' : candidate.accelerator,
      cpuFallback: isOnCpu,
    }
  }

  /** How the server was lost, told once. */
  takeLastCrashInfo(): WhisperCrashInfo | null {
    const info = this.#lastCrashInfo
    this.#lastCrashInfo = null
    return info
  }

  #begin(config: WhisperServerConfig): Promise<WhisperEndpoint> {
    const start: Start = {
      isCancelled: this.#isQuitting,
      // Taken up in the next turn, when this start is known to everybody.
      endpoint: Promise.resolve().then(async () => {
        try {
          await this.#killProcess()
          const endpoint = await this.#startWithFallback(config, start)
          if (start.isCancelled) throw new WhisperServerStartCancelledError()
          return endpoint
        } catch (error) {
          throw start.isCancelled ? new WhisperServerStartCancelledError() : error
        } finally {
          this.#start = null
        }
      }),
    }
    this.#start = start
    return start.endpoint
  }

  /** Tries the builds from the best to the last, and that once more without a graphics card. */
  async #startWithFallback(config: WhisperServerConfig, start: Start): Promise<WhisperEndpoint> {
    const { candidates } = config
    const lastIndex = candidates.length - 1
    let lastError: unknown
    for (const [index, candidate] of candidates.entries()) {
      if (index < Math.min(this.#minStartIndex, lastIndex)) continue
      const { flavorId, accelerator } = candidate
      const isLast = index === lastIndex
      try {
        return await this.#launch({ config, candidate, isOnCpu: isCpuBuild(candidate), isLast }, start)
      } catch (error) {
        if (start.isCancelled) throw error
        lastError = error
        logger.warn(
          `candidate ${flavorId} (${accelerator}) failed to start; falling back to next tier`,
          error,
        )
      }
    }
    const last = candidates[lastIndex]
    if (!last || isCpuBuild(last) || lastError instanceof UnsupportedWhisperOSVersionError) throw lastError
    if (config.verbose) logger.log('all GPU candidates failed; retrying last binary on CPU (-ng)')
    return this.#launch({ config, candidate: last, isOnCpu: true, isLast: true }, start)
  }

  async #launch(plan: WhisperLaunchPlan, start: Start): Promise<WhisperEndpoint> {
    const { platform, env, clock = systemClock, spawn = spawnServer, leftover } = this.#options
    const onSpawn = (process: ServerProcess) => {
      this.#process = process
      if (start.isCancelled) void process.kill()
    }
    if (start.isCancelled) throw new WhisperServerStartCancelledError()
    const running = await launchWhisperServer(plan, { platform, env, clock, spawn, onSpawn })
    const { process, endpoint } = running
    this.#running = running
    this.#active = plan
    leftover.note(noteOf(running))
    void process.ended.then((end) => {
      leftover.forget()
      this.#handleEnd(running, end)
    })
    return endpoint
  }

  async #killProcess(forceAfterMs?: number): Promise<void> {
    const process = this.#process
    this.#running = null
    await process?.kill(forceAfterMs)
    if (this.#process === process) this.#process = null
  }

  /** A server that nobody ended has crashed. The next request for it starts it again. */
  #handleEnd(running: LaunchedServer, end: ServerEnd): void {
    const { process, plan } = running
    if (process.isKilled || this.#running !== running) return
    this.#running = null
    this.#process = null
    logger.warn(
      `whisper-server (${plan.candidate.flavorId}) exited unexpectedly (code ${end.code}, signal ${end.signal})`,
    )
    this.#lastCrashInfo = describeCrash(process, end, plan.isOnCpu)
    this.#degrade(plan)
  }

  /** Ends a server that hangs. The next start waits until its memory is free. */
  #endHanging({ plan, process }: LaunchedServer): void {
    logger.warn(`whisper-server (${plan.candidate.flavorId}) doesn’t answer any more`)
    this.#running = null
    void process.kill(KILL_HANGING_AFTER_MS)
    this.#degrade(plan)
  }

  /** A build that failed on its graphics card isn't used again in this run. */
  #degrade({ config, candidate, isOnCpu }: WhisperLaunchPlan): void {
    if (isOnCpu) return
    const { flavorId } = candidate
    this.#minStartIndex = Math.max(this.#minStartIndex, config.candidates.indexOf(candidate) + 1)
    logger.warn(
      `Runtime crash on GPU (${flavorId}) — degrading to the next fallback tier (candidate index ≥ ${this.#minStartIndex}) for the rest of this session`,
    )
  }
}
