import { performance } from 'node:perf_hooks'
import { createLogger, IsDebugMode } from '#main/node'
import type { Phase } from './launch-report.ts'

const logger = createLogger('[LlamaStartupDiagnostics]')

const SAMPLE_MS = 100
const KEPT_STALLS = 5

/** Tells in debug mode what a launch spent its time on, and whether it held up the main process. */
export class StartupDiagnostics {
  readonly #operation: string
  readonly #isOn: boolean
  readonly #startedAt = performance.now()
  readonly #cpu = process.cpuUsage()
  readonly #loop = performance.eventLoopUtilization()
  readonly #timer: NodeJS.Timeout | undefined
  readonly #phases: Phase[] = []
  #serverPhases: readonly Phase[] = []
  #phase = 'prepare'
  #phaseAt = this.#startedAt
  #sampledAt = this.#startedAt
  #stallCount = 0
  #stalls: { phase: string; delayMs: number; elapsedMs: number }[] = []

  constructor(operation: string, isOn = IsDebugMode) {
    this.#operation = operation
    this.#isOn = isOn
    if (isOn) this.#timer = setInterval(() => this.#sample(), SAMPLE_MS).unref()
  }

  /** The next phase begins. */
  mark(phase: string): void {
    if (!this.#isOn) return
    const now = performance.now()
    if (now - this.#sampledAt >= SAMPLE_MS) this.#sample()
    this.#phases.push({ phase: this.#phase, ms: Math.round(now - this.#phaseAt) })
    this.#phase = phase
    this.#phaseAt = now
  }

  /** What the server tells of its own time. */
  addServerPhases(phases: readonly Phase[]): void {
    this.#serverPhases = phases
  }

  finish(outcome: 'ready' | 'failed'): void {
    if (!this.#isOn || this.#phase === 'finished') return
    clearInterval(this.#timer)
    this.#sample()
    this.mark('finished')
    const { user, system } = process.cpuUsage(this.#cpu)
    logger.info({
      operation: this.#operation,
      outcome,
      elapsedMs: Math.round(performance.now() - this.#startedAt),
      mainCpuMs: Math.round((user + system) / 1000),
      mainEventLoopUtilization: Number(performance.eventLoopUtilization(this.#loop).utilization.toFixed(3)),
      mainRssMb: Math.round(process.memoryUsage.rss() / 1024 ** 2),
      stallCount: this.#stallCount,
      worstStalls: this.#stalls,
      phases: this.#phases,
      ...(this.#serverPhases.length > 0 && { serverPhases: this.#serverPhases }),
    })
  }

  #sample(): void {
    const now = performance.now()
    const delayMs = Math.round(now - this.#sampledAt - SAMPLE_MS)
    this.#sampledAt = now
    if (delayMs < SAMPLE_MS) return
    this.#stallCount++
    const stall = { phase: this.#phase, delayMs, elapsedMs: Math.round(now - this.#startedAt) }
    this.#stalls = [...this.#stalls, stall].sort((a, b) => b.delayMs - a.delayMs).slice(0, KEPT_STALLS)
  }
}
