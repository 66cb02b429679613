import { totalmem } from 'node:os'
import { createLogger } from '#main/node'
import type { Clock } from '#shared/lib'
import {
  type FlavorFailures,
  isLoadCrashMessage,
  type LlamaLaunchCandidate,
  type LoadHistory,
} from '../builds/index.ts'
import {
  detectLoadStage,
  type GpuEnvironmentReader,
  type LlamaLaunchAttempt,
  reportLlamaDiagnostic,
} from '../diagnostics/index.ts'
import { buildArgs } from './command-line.ts'
import type { GpuCrashes } from './gpu-crashes.ts'
import { LaunchError, type LaunchPlan, type RunningServer, UnsupportedOSVersionError } from './launch.ts'
import { logLaunchReport } from './log-launch-report.ts'
import type { LlamaLaunchConfig } from './records.ts'

const logger = createLogger('[LlamaServerManager]')

export interface LadderOptions {
  readonly failures: FlavorFailures
  readonly history: LoadHistory
  readonly environment: GpuEnvironmentReader
  /** Names the graphics cards with their drivers. */
  readonly driverKey: () => Promise<string>
  readonly platform: NodeJS.Platform
}

interface Climb extends LadderOptions {
  readonly crashes: GpuCrashes
  readonly clock: Clock
  readonly launch: (plan: LaunchPlan) => Promise<RunningServer>
  /** Nobody needs a server any more. */
  readonly isOver: () => boolean
}

const isCpuRung = ({ accelerator, gpuLayers }: LlamaLaunchCandidate): boolean =>
  accelerator === 'cpu' || gpuLayers === 0

const cacheTypesOf = ({ cacheTypeK = 'f16', cacheTypeV = 'f16' }: LlamaLaunchConfig) => ({
  cacheTypeK,
  cacheTypeV,
})

/** Tries the builds from the best to the last, and that once more without a graphics card. */
export const startWithFallback = async (config: LlamaLaunchConfig, climb: Climb): Promise<void> => {
  const { candidates, trial = false } = config
  const { failures, history, crashes, clock, platform } = climb
  const asked = candidates.findIndex(({ flavorId }) => flavorId === config.startFlavorId)
  const first = Math.min(Math.max(crashes.minStartIndex, asked), candidates.length - 1)
  const driverKey = await climb.driverKey()
  const why = first > crashes.minStartIndex ? 'asked for' : 'higher tiers crashed this session'
  const beginning = first > 0 ? ` (starting at ${candidates[first]?.flavorId}: ${why})` : ''
  logger.info(`Launch ladder: ${candidates.map(({ flavorId }) => flavorId).join(' → ')}${beginning}`)

  const attempts: LlamaLaunchAttempt[] = []
  let lastError: unknown = null
  for (const [index, rung] of candidates.entries()) {
    if (index < first) continue
    const { flavorId, accelerator } = rung
    const forceCpu = isCpuRung(rung)
    const isLast = index === candidates.length - 1
    const attempt = { flavorId, accelerator, forceCpu }
    if (!forceCpu && !isLast && (await failures.isFlavorBlocked(flavorId, driverKey))) {
      logger.warn(
        `skipping ${flavorId}: it has crashed at load repeatedly on this GPU driver (delete flavor-failures.json in the llama storage folder to retry)`,
      )
      attempts.push({ ...attempt, outcome: 'skipped' })
      continue
    }
    const began = clock.now()
    try {
      const running = await launchWithKvFallback({ config, rung, forceCpu, isLast }, climb)
      const elapsed = clock.now() - began
      logger.info(`${flavorId} ready in ${(elapsed / 1000).toFixed(1)}s`)
      await history.recordLoad(flavorId, config.modelPath, elapsed)
      logLaunchReport(running, elapsed, [...attempts, { ...attempt, outcome: 'ready' }], platform)
      return
    } catch (error) {
      if (climb.isOver()) throw error
      lastError = error
      const next = candidates[index + 1]?.flavorId ?? 'CPU-forced retry'
      const { message, stage } = reportFallback(config, rung, forceCpu, next, error, climb)
      const [reason = ''] = message.split('\n')
      attempts.push({ ...attempt, outcome: 'failed', stage, reason })
      if (!forceCpu && !trial && isLoadCrashMessage(message))
        await failures.recordFlavorLoadCrash(flavorId, driverKey)
    }
  }
  if (lastError instanceof UnsupportedOSVersionError || trial)
    throw lastError ?? new Error('[LlamaServerManager] the trial launch failed')
  const last = candidates.at(-1)
  if (!last || isCpuRung(last))
    throw lastError ?? new Error('[LlamaServerManager] no launch candidate could start')
  if (config.verbose) logger.log('all GPU candidates failed; retrying last binary on CPU (--device none)')
  const began = clock.now()
  const running = await launchWithKvFallback({ config, rung: last, forceCpu: true, isLast: true }, climb)
  const { flavorId, accelerator } = last
  attempts.push({ flavorId, accelerator, forceCpu: true, outcome: 'ready' })
  logLaunchReport(running, clock.now() - began, attempts, platform)
}

/** Some models refuse a smaller cache; they get the plain one. */
const launchWithKvFallback = async (
  what: Pick<LaunchPlan, 'config' | 'rung' | 'forceCpu' | 'isLast'>,
  { crashes, launch, isOver }: Climb,
): Promise<RunningServer> => {
  const types = cacheTypesOf(what.config)
  const plan = { ...what, gpuEnv: what.forceCpu ? {} : crashes.gpuEnvFor(what.rung) }
  try {
    return await launch({ ...plan, ...types })
  } catch (error) {
    const isPlain = types.cacheTypeK === 'f16' && types.cacheTypeV === 'f16'
    if (isPlain || isOver() || error instanceof UnsupportedOSVersionError) throw error
    logger.warn(
      `${what.rung.flavorId} would not start with a ${types.cacheTypeK}/${types.cacheTypeV} KV cache; retrying with f16`,
      error,
    )
    return await launch({ ...plan, cacheTypeK: 'f16', cacheTypeV: 'f16' })
  }
}

const reportFallback = (
  config: LlamaLaunchConfig,
  rung: LlamaLaunchCandidate,
  forceCpu: boolean,
  next: string,
  error: unknown,
  { environment }: Climb,
) => {
  const { flavorId: flavor, accelerator, serverBinaryPath: binary } = rung
  const { message } = error as Error
  const lines = error instanceof LaunchError ? error.lines : []
  const stage = detectLoadStage(lines)
  const options = { ...cacheTypesOf(config), forceCpu, port: 0, totalMemoryBytes: totalmem() }
  logger.warn(`candidate ${flavor} (${accelerator}) failed to start; falling back to ${next}`, error)
  reportLlamaDiagnostic(
    environment,
    'llama-launch-fallback',
    { flavor, accelerator, fallback_to: next, stage },
    {
      error: message,
      stderrTail: lines.join('\n'),
      binary,
      args: buildArgs(config, rung, options).join(' '),
    },
  )
  return { message, stage }
}
