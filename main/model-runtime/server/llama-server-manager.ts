import { randomBytes } from 'node:crypto'
import { totalmem } from 'node:os'
import { basename } from 'node:path'
import { createLogger, IsDebugMode, isStillHealthy } from '#main/node'
import { type Clock, systemClock, wait } from '#shared/lib'
import type { KvCacheType, LlamaBackendInfo, LlamaEndpoint } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import { describeExitCode, reportLlamaDiagnostic } from '../diagnostics/index.ts'
import { estimateServerFootprintMb } from '../memory/index.ts'
import {
  describeCrash,
  type LeftoverServer,
  type ServerEnd,
  type ServerPriority,
  type ServerProcess,
  type SpawnServer,
  spawnServer,
} from '../process/index.ts'
import { GpuCrashes } from './gpu-crashes.ts'
import {
  LaunchError,
  type LaunchPlan,
  type LaunchTools,
  launchServer,
  type RunningServer,
  UnsupportedOSVersionError,
} from './launch.ts'
import { type LadderOptions, startWithFallback } from './launch-ladder.ts'
import { measureProcessMemory } from './process-memory.ts'
import type { LlamaCrashInfo, LlamaLaunchConfig, LlamaModalities } from './records.ts'

const logger = createLogger('[LlamaServerManager]')

const TOLD_LINES = 12
/** How often, and after which time each, it is looked whether the system has told that the server has ended. */
const CRASH_LOOKS = 50
const CRASH_LOOK_MS = 20

export interface LlamaServerManagerOptions extends LadderOptions {
  readonly leftover: LeftoverServer
  readonly env: Readonly<Partial<Record<string, string>>>
  readonly clock?: Clock
  readonly spawn?: SpawnServer
}

/** A build that runs, or ran last. */
interface ActiveRung {
  readonly rung: LlamaLaunchCandidate
  readonly forceCpu: boolean
}

/** Owns the one `llama-server` of this computer. Whoever needs the model asks it for a running one. */
export class LlamaServerManager {
  readonly #options: LlamaServerManagerOptions
  readonly #clock: Clock
  readonly #apiKey = randomBytes(32).toString('hex')
  #config: LlamaLaunchConfig | null = null
  #starting: Promise<unknown> | null = null
  #running: RunningServer | null = null
  /** Also while it isn't ready yet. */
  #process: ServerProcess | null = null
  /** Told to end, and not gone yet. */
  #ending: ServerProcess | null = null
  #stopping: Promise<void> = Promise.resolve()
  #active: ActiveRung | null = null
  #isQuitting = false

  /** Called when nobody waits for the server any more, and when it was started for later. */
  readonly restListeners: (() => void)[] = []
  readonly #gpuCrashes: GpuCrashes
  #lastCrashInfo: LlamaCrashInfo | null = null
  #interactiveHolds = 0

  constructor(options: LlamaServerManagerOptions) {
    this.#options = options
    this.#clock = options.clock ?? systemClock
    this.#gpuCrashes = new GpuCrashes(this.#clock)
  }

  /** Starts the server unless it runs and is good enough. */
  async ensureStarted(config: LlamaLaunchConfig): Promise<LlamaEndpoint> {
    while (this.#starting) {
      const isSameModel = this.#config?.modelPath === config.modelPath
      // Another model's failure is none of ours.
      await this.#starting.catch((error: unknown) => {
        if (isSameModel) throw error
      })
    }
    let previous: number | null = null
    const endpoint = this.getEndpoint()
    if (endpoint && this.#isReusableFor(config)) {
      const running = this.getActiveContextSize() ?? 0
      const wanted = config.minContextSize ?? 0
      if (wanted <= running) return endpoint
      const configured = this.#config?.contextSize ?? 0
      if (configured >= wanted) {
        logger.info(
          `Keeping the running server: it reports a ${running} slot context after being launched with -c ${configured}, so the ${wanted} this caller wants is not reachable on this device`,
        )
        return endpoint
      }
      logger.info(`Restarting: running slot context ${running} is below the ${wanted} this caller requires`)
      previous = running
    }
    if (config.candidates.length === 0)
      throw new Error('[LlamaServerManager] ensureStarted called with no launch candidates')
    const start = this.#start(config, previous)
    this.#starting = start
    try {
      await start
    } finally {
      this.#starting = null
    }
    this.#tellOfRest()
    const started = this.getEndpoint()
    // It may have ended since.
    if (!started) throw new Error('[LlamaServerManager] llama-server exited right after it was ready')
    return started
  }

  /** Ends the server, once a start that is under way has settled. */
  async stop(): Promise<void> {
    await this.#starting?.catch(() => undefined)
    await this.#killRunning()
  }

  /**
   * Ends a server that is of no use for this model, so that its memory is free when the next one is measured: one
   * of another model, or one that hangs.
   */
  async stopForModel(modelPath: string): Promise<void> {
    const old = this.#config?.modelPath
    const running = this.#ready
    if ((this.isProcessAlive || this.#starting) && old !== undefined && old !== modelPath) {
      logger.info(`Stopping ${basename(old)} before sizing ${basename(modelPath)}`)
      await this.stop()
    } else if (running && !(await this.isAnswering()) && this.#ready === running) {
      logger.warn('llama-server runs but no longer answers; stopping it')
      await this.stop()
    }
    await this.whenStopped()
  }

  /** Resolves when no server is on its way out any more. */
  whenStopped(): Promise<void> {
    return this.#stopping
  }

  /** The application ends, and the server with it, even one that still loads its model. */
  async quit(): Promise<void> {
    this.#isQuitting = true
    // One that hangs may have been told to end already, with more time than there is now.
    await Promise.all([this.#ending?.kill(1000), this.#killRunning(1000)])
  }

  getEndpoint(): LlamaEndpoint | null {
    const running = this.#ready
    if (!running) return null
    const { config } = running.plan
    return {
      host: config.host ?? '127.0.0.1',
      port: running.port,
      apiKey: this.#apiKey,
      ...(config.slotSavePath && { slotSaveDir: config.slotSavePath }),
      ...(running.slotSnapshotKey && { slotSnapshotKey: running.slotSnapshotKey }),
    }
  }

  getLaunchConfig(): LlamaLaunchConfig | null {
    return this.#ready && this.#config && { ...this.#config }
  }

  /** The build and processor on which the server runs, or ran last. */
  getActiveBackendInfo(): LlamaBackendInfo {
    if (!this.#active) return { accelerator: 'unknown', cpuFallback: false }
    const { rung, forceCpu } = this.#active
    return {
      flavorId: rung.flavorId,
      accelerator: forceCpu ? 'cpu' : rung.accelerator,
      cpuFallback: forceCpu,
    }
  }

  /** In tokens; null while no server is ready. */
  getActiveContextSize(): number | null {
    const running = this.#ready
    return running && (running.contextSize ?? running.plan.config.contextSize ?? null)
  }

  getActiveModalities(): LlamaModalities | null {
    return this.#ready?.modalities ?? null
  }

  getActiveModelPath(): string | null {
    return this.#ready?.plan.config.modelPath ?? null
  }

  getActiveKvCacheTypes(): { readonly cacheTypeK: KvCacheType; readonly cacheTypeV: KvCacheType } {
    const { cacheTypeK = 'f16', cacheTypeV = 'f16' } = this.#running?.plan ?? this.#config ?? {}
    return { cacheTypeK, cacheTypeV }
  }

  getMemoryMode(): 'standard' | 'long' {
    return this.#config?.memoryMode ?? 'standard'
  }

  /** The memory that the server should hold by its window, in MiB; 0 while no sized one is ready. */
  getEstimatedFootprintMb(): number {
    const tiering = this.#ready?.plan.config.memoryTiering
    if (!tiering) return 0
    const { cacheTypeK, cacheTypeV } = this.getActiveKvCacheTypes()
    return estimateServerFootprintMb(tiering, this.getActiveContextSize() ?? 0, cacheTypeK, cacheTypeV)
  }

  /** The computer's own memory that the server holds, in MiB; 0 when nobody can tell. */
  async measureHostMemoryMb(): Promise<number> {
    const measured = await measureProcessMemory(this.getPid() ?? undefined, this.#options.platform)
    if (!measured) return 0
    return measured.source === 'macOS'
      ? measured.ownedMiB + measured.mappedFilesResidentMiB
      : measured.workingSetMiB + (measured.gpu?.sharedMiB ?? 0)
  }

  getPid(): number | null {
    return this.#ready?.process.pid ?? null
  }

  /** How the server was lost, told once. */
  takeLastCrashInfo(): LlamaCrashInfo | null {
    const info = this.#lastCrashInfo
    this.#lastCrashInfo = null
    return info
  }

  /**
   * The same for whoever has noticed the loss before the system told of it. A server that has ended may still have
   * last words on their way, which tell why. Looks are counted, not time: a busy computer may stand still meanwhile.
   */
  async waitForCrashInfo(): Promise<LlamaCrashInfo | null> {
    for (let look = 0; this.#running && look < CRASH_LOOKS; look++) await wait(this.#clock, CRASH_LOOK_MS)
    return this.takeLastCrashInfo()
  }

  /** Whether a better build crashed too often to be used in this run. */
  get hasDegradedAfterGpuCrash(): boolean {
    return this.#gpuCrashes.minStartIndex > 0
  }

  get isReady(): boolean {
    return this.#ready !== null
  }

  /** False when the server has ended, and also when it runs but hangs. */
  async isAnswering(): Promise<boolean> {
    const endpoint = this.getEndpoint()
    return endpoint !== null && isStillHealthy(`http://${endpoint.host}:${endpoint.port}`)
  }

  get isProcessAlive(): boolean {
    return this.#process?.isAlive === true || this.#ending !== null
  }

  /** Somebody waits for what the model writes, until they call what this returns. */
  holdInteractive(): () => void {
    let isHeld = true
    this.#interactiveHolds++
    this.#applyPriority()
    return () => {
      if (!isHeld) return
      isHeld = false
      this.#interactiveHolds--
      this.#applyPriority()
      this.#tellOfRest()
    }
  }

  getPriority(): ServerPriority {
    return this.#interactiveHolds > 0 ? 'interactive' : 'background'
  }

  #tellOfRest(): void {
    if (this.getPriority() === 'background') for (const listener of this.restListeners) listener()
  }

  get #ready(): RunningServer | null {
    return this.#running?.process.isAlive ? this.#running : null
  }

  /** Other systems only let a priority sink while a program runs. */
  #applyPriority(): void {
    if (this.#options.platform === 'win32') this.#process?.setPriority(this.getPriority())
  }

  #isReusableFor(config: LlamaLaunchConfig): boolean {
    const running = this.#config
    const argsOf = ({ candidates }: LlamaLaunchConfig) =>
      JSON.stringify(candidates.find(({ flavorId }) => flavorId === config.startFlavorId)?.args ?? [])
    return (
      running !== null &&
      running.modelPath === config.modelPath &&
      (config.slotSavePath === undefined || running.slotSavePath !== undefined) &&
      (config.memoryMode === undefined || config.memoryMode === this.getMemoryMode()) &&
      (config.projectorPath === undefined || config.projectorPath === running.projectorPath) &&
      (config.startFlavorId === undefined ||
        (config.startFlavorId === this.#active?.rung.flavorId && argsOf(config) === argsOf(running)))
    )
  }

  /** Starts the server anew. With `previous`, a window that is known to work here, it falls back on that. */
  async #start(config: LlamaLaunchConfig, previous: number | null): Promise<void> {
    this.#config = config
    await this.#killRunning()
    try {
      await this.#startWithFallback(config)
    } catch (error) {
      if (previous === null || this.#isQuitting || error instanceof UnsupportedOSVersionError) throw error
      logger.warn(
        `Could not start with slot context ${config.contextSize}; restoring the ${previous} window that was already running`,
        error,
      )
      const { minContextSize, fitMinContextSize, ...rest } = config
      this.#config = { ...rest, contextSize: previous }
      await this.#startWithFallback(this.#config)
    }
  }

  #startWithFallback(config: LlamaLaunchConfig): Promise<void> {
    return startWithFallback(config, {
      ...this.#options,
      crashes: this.#gpuCrashes,
      clock: this.#clock,
      launch: (plan) => this.#launch(plan),
      isOver: () => this.#isQuitting,
    })
  }

  async #launch(plan: LaunchPlan): Promise<RunningServer> {
    const { spawn = spawnServer, platform, env } = this.#options
    const { pauseMs } = this.#gpuCrashes
    if (!plan.forceCpu && pauseMs > 0) {
      logger.info(`Waiting ${Math.ceil(pauseMs / 1000)}s after the last GPU crash before relaunching`)
      await wait(this.#clock, pauseMs)
    }
    if (this.#isQuitting) throw new LaunchError('Norvanta is quitting')
    const tools: LaunchTools = {
      spawn,
      clock: this.#clock,
      platform,
      env,
      totalMemoryBytes: totalmem(),
      apiKey: this.#apiKey,
      isDebugMode: IsDebugMode,
      priority: () => this.getPriority(),
      onSpawn: (process) => {
        this.#process = process
        if (this.#isQuitting) void process.kill()
      },
    }
    const running = await launchServer(plan, tools)
    this.#running = running
    this.#active = { rung: plan.rung, forceCpu: plan.forceCpu }
    const { host = '127.0.0.1' } = plan.config
    const { pid = 0 } = running.process
    const { leftover } = this.#options
    leftover.note({ pid, url: `http://${host}:${running.port}`, mark: this.#apiKey })
    void running.process.ended.then((end) => {
      leftover.forget()
      this.#handleEnd(running, end)
    })
    return running
  }

  async #killRunning(forceAfterMs?: number): Promise<void> {
    const process = this.#process
    this.#running = null
    this.#process = null
    if (!process) return this.#stopping
    this.#ending = process
    this.#stopping = process.kill(forceAfterMs)
    await this.#stopping
    if (this.#ending === process) this.#ending = null
  }

  /** A server that nobody ended has crashed. The next request for it starts it again. */
  #handleEnd(running: RunningServer, end: ServerEnd): void {
    const { process, plan } = running
    if (process.isKilled || this.#running !== running) return
    this.#running = null
    this.#process = null
    const { rung, forceCpu } = plan
    const { lines } = process
    const how = describeExitCode(end.code, end.signal)
    logger.warn(
      `llama-server (${rung.flavorId}) exited unexpectedly (${how}). Last log lines:\n${lines.slice(-TOLD_LINES).join('\n')}`,
    )
    this.#lastCrashInfo = describeCrash(process, end, forceCpu)
    if (!forceCpu) this.#reportGpuCrash(running, how, this.#lastCrashInfo.likelyDriverCrash)
  }

  #reportGpuCrash({ plan, process }: RunningServer, how: string, likelyDriverCrash: boolean): void {
    const { config, rung, gpuEnv } = plan
    const { flavorId, accelerator } = rung
    const { count, degradedTo } = this.#gpuCrashes.count(config.candidates, rung)
    const env = Object.entries(gpuEnv).map((pair) => pair.join('='))
    reportLlamaDiagnostic(
      this.#options.environment,
      'llama-gpu-runtime-crash',
      {
        flavor: flavorId,
        accelerator,
        exit_code: how,
        crash_count: String(count),
        degraded_to: degradedTo ?? 'none (same tier)',
        likely_driver_crash: String(likelyDriverCrash),
        gpu_env: env.join(' ') || 'default',
      },
      { stderrTail: process.lines.join('\n'), binary: rung.serverBinaryPath },
    )
  }
}
