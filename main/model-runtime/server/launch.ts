import { mkdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'
import type { KvCacheType } from '#shared/models'
import { getRequiredMacOSVersion, type LlamaLaunchCandidate } from '../builds/index.ts'
import {
  describeExitCode,
  detectLoadStage,
  isLlamaRuntimeNoise,
  type LaunchReport,
  LlamaLaunchReportCollector,
  StartupDiagnostics,
} from '../diagnostics/index.ts'
import {
  findFreePort,
  type ServerEnd,
  type ServerPriority,
  ServerProcess,
  type SpawnServer,
  waitForHealth,
} from '../process/index.ts'
import { buildArgs, isFitted } from './command-line.ts'
import type { LlamaLaunchConfig, LlamaModalities } from './records.ts'
import { type ServerProps, ServerRequests } from './server-requests.ts'

const logger = createLogger('[LlamaServerManager]')

const READY_TIMEOUT_MS = 120_000
const TOLD_LINES = 12
/** Where the assistant's conversation is put aside; it belongs to one run of the server. */
const AGENT_SLOT_FILE = 'agent-slot.bin'

/** A server that didn't start, with its last lines. */
export class LaunchError extends Error {
  readonly #lines: readonly string[]

  constructor(message: string, lines: readonly string[] = []) {
    super(message)
    this.#lines = lines
  }

  get lines(): readonly string[] {
    return this.#lines
  }
}

/** No build of the server runs on this version of macOS. */
export class UnsupportedOSVersionError extends LaunchError {
  override readonly name = 'UnsupportedOSVersionError'
  readonly requiredVersion: string

  constructor(requiredVersion: string, lines: readonly string[] = []) {
    super(`Unsupported macOS version: llama-server requires macOS ${requiredVersion} or later.`, lines)
    this.requiredVersion = requiredVersion
  }
}

/** One build to be started. */
export interface LaunchPlan {
  readonly config: LlamaLaunchConfig
  readonly rung: LlamaLaunchCandidate
  readonly forceCpu: boolean
  /** There is no other build to try, so it must do as it is. */
  readonly isLast: boolean
  readonly cacheTypeK: KvCacheType
  readonly cacheTypeV: KvCacheType
  /** What a graphics card needs, unless the person's own environment says otherwise. */
  readonly gpuEnv: Readonly<Record<string, string>>
}

export interface LaunchTools {
  readonly spawn: SpawnServer
  readonly clock: Clock
  readonly platform: NodeJS.Platform
  readonly env: Readonly<Partial<Record<string, string>>>
  readonly totalMemoryBytes: number
  readonly apiKey: string
  readonly isDebugMode: boolean
  readonly priority: () => ServerPriority
  /** The process may be ended from now on. */
  readonly onSpawn: (process: ServerProcess) => void
}

/** A server that answers. */
export interface RunningServer {
  readonly plan: LaunchPlan
  readonly process: ServerProcess
  readonly port: number
  readonly contextSize: number | null
  readonly modalities: LlamaModalities
  readonly slotSnapshotKey?: string
  /** Only in debug mode. */
  readonly report: LaunchReport | null
}

const describeFile = async (path: string): Promise<string> => {
  const { size, mtimeMs } = await stat(path)
  return `${path}|${size}|${Math.round(mtimeMs)}`
}

/** Names everything on which a conversation that was put aside depends. */
const snapshotKeyFor = async (
  { config, rung, forceCpu }: LaunchPlan,
  args: readonly string[],
): Promise<string | undefined> => {
  if (!config.slotSavePath) return undefined
  const passing = new Set(['--port', '--host', '-lv'])
  const lasting = args.filter(
    (argument, index) => !passing.has(argument) && !passing.has(args[index - 1] ?? ''),
  )
  try {
    return [
      await describeFile(config.modelPath),
      await describeFile(rung.serverBinaryPath),
      rung.flavorId,
      forceCpu ? 'cpu' : 'gpu',
      config.contextSize ?? 0,
      lasting.join(' '),
    ].join('#')
  } catch {
    return undefined
  }
}

const resetSlotFolder = async (folder: string): Promise<void> => {
  try {
    await mkdir(folder, { recursive: true })
    await rm(join(folder, AGENT_SLOT_FILE), { force: true })
  } catch (error) {
    logger.warn('could not reset the slot snapshot folder', error)
  }
}

const earlyEnd = (
  { code, signal, error }: ServerEnd,
  lines: readonly string[],
  platform: NodeJS.Platform,
): LaunchError => {
  if (error) return new LaunchError(`Failed to start llama-server: ${error.message}`, lines)
  const last = lines.slice(-TOLD_LINES)
  const required = platform === 'darwin' ? getRequiredMacOSVersion(last.join('\n')) : null
  if (required) return new UnsupportedOSVersionError(required, lines)
  const how = `llama-server exited before becoming ready — ${describeExitCode(code, signal)}, last stage: ${detectLoadStage(lines)}.`
  return new LaunchError(
    [how, ...(last.length > 0 ? ['', 'Last log lines:', ...last] : [])].join('\n'),
    lines,
  )
}

/** Starts one build and resolves when it answers. A failure leaves no process behind. */
export const launchServer = async (plan: LaunchPlan, tools: LaunchTools): Promise<RunningServer> => {
  const { config, rung, forceCpu } = plan
  const { isDebugMode } = tools
  const name = `server:${rung.flavorId}:${forceCpu ? 'cpu' : rung.accelerator}`
  const diagnostics = new StartupDiagnostics(name, isDebugMode)
  const collector = isDebugMode ? new LlamaLaunchReportCollector() : null
  let outcome: 'ready' | 'failed' = 'failed'
  try {
    diagnostics.mark('allocate-port')
    const port = await findFreePort()
    const args = buildArgs(config, rung, { ...plan, ...tools, port })
    diagnostics.mark('snapshot-cleanup')
    if (config.slotSavePath) await resetSlotFolder(config.slotSavePath)
    diagnostics.mark('snapshot-identity')
    const slotSnapshotKey = await snapshotKeyFor(plan, args)
    const server = { plan, port, ...(slotSnapshotKey && { slotSnapshotKey }) }

    diagnostics.mark('spawn')
    let isStarting = true
    const process = start(plan, args, tools, (chunk) => {
      if (isStarting) collector?.feed(chunk)
      if (config.verbose) logger.log(`[llama-server:err] ${chunk.trimEnd()}`)
    })
    const early = process.ended.then((end) => {
      throw earlyEnd(end, process.lines, tools.platform)
    })
    try {
      const props = await Promise.race([getReady(plan, port, process, tools, diagnostics), early])
      isStarting = false
      outcome = 'ready'
      return { ...server, process, ...props, report: collector?.build() ?? null }
    } catch (error) {
      await process.kill()
      throw error instanceof LaunchError ? error : new LaunchError((error as Error).message, process.lines)
    } finally {
      // Whoever has the server watches its end from now on.
      early.catch(() => undefined)
    }
  } finally {
    if (collector) diagnostics.addServerPhases(collector.serverPhases())
    diagnostics.finish(outcome)
  }
}

const start = (
  { config, rung, forceCpu, gpuEnv }: LaunchPlan,
  args: readonly string[],
  { spawn, clock, env, apiKey, priority, onSpawn }: LaunchTools,
  onLog: (chunk: string) => void,
): ServerProcess => {
  const childEnv = { ...gpuEnv, ...env }
  const told = Object.keys(gpuEnv).map((variable) => `${variable}=${childEnv[variable]}`)
  logger.log(
    `Spawning [${rung.flavorId}${forceCpu ? ' → cpu' : ''}]: ${rung.serverBinaryPath} ${args.join(' ')}`,
    ...(told.length > 0 ? [`[env: ${told.join(' ')}]`] : []),
  )
  const child = spawn(rung.serverBinaryPath, args, { ...childEnv, LLAMA_API_KEY: apiKey })
  child.stdout?.setEncoding('utf8').on('data', (chunk: string) => {
    if (config.verbose) logger.log(`[llama-server:out] ${chunk.trim()}`)
  })
  const process = new ServerProcess(child, { clock, onLog, isNoise: isLlamaRuntimeNoise })
  process.setPriority(priority())
  onSpawn(process)
  return process
}

const getReady = async (
  plan: LaunchPlan,
  port: number,
  process: ServerProcess,
  { apiKey, clock }: LaunchTools,
  diagnostics: StartupDiagnostics,
): Promise<ServerProps> => {
  const { config, rung, forceCpu, isLast } = plan
  const { host = '127.0.0.1', readyTimeoutMs = READY_TIMEOUT_MS } = config
  const url = `http://${host}:${port}`
  const requests = new ServerRequests(url, apiKey)
  diagnostics.mark('wait-for-health')
  if (!(await waitForHealth(url, clock, readyTimeoutMs, () => !process.isAlive))) {
    const stage = detectLoadStage(process.lines)
    const seconds = Math.round(readyTimeoutMs / 1000)
    throw new Error(`Timed out after ${seconds}s waiting for llama-server /health (last stage: ${stage})`)
  }
  if (!isLast) {
    diagnostics.mark('decode-probe')
    await requests.probeDecode().catch((error: Error) => {
      logger.warn(
        `${rung.flavorId} loaded but failed a decode probe (${error.message}) — falling back to the next tier`,
      )
      throw error
    })
  }
  diagnostics.mark('read-props')
  const props = await requests.readProps().catch((error: unknown): ServerProps => {
    logger.warn('Could not read /props; assuming text-only:', error)
    return { contextSize: null, modalities: { vision: false, audio: false } }
  })
  const { contextSize } = props
  if (contextSize !== null && isFitted(config, forceCpu))
    logger.info(`The memory fitter sized the slot context at ${contextSize} tokens.`)
  else if (contextSize !== null && config.contextSize !== undefined && contextSize !== config.contextSize)
    logger.info(
      `Server reports a ${contextSize}-token slot context; -c asked for ${config.contextSize}. Budgeting against ${contextSize}.`,
    )
  return props
}
