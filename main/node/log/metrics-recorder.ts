import { randomBytes } from 'node:crypto'
import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { appendFile } from 'node:fs/promises'
import { arch, EOL, hostname, platform } from 'node:os'
import { join } from 'node:path'
import { createLogger } from './logger.ts'

const logger = createLogger('MetricsRecorder:')
const MIB = 1024 * 1024

type Fields = Readonly<Record<string, unknown>>

interface Outcome {
  readonly filePath: string
  readonly metrics: Fields
}

/** What the model server measured itself; it knows better than the recorder. */
interface NativeFields {
  readonly native_ttft_ms?: number | null
  readonly native_tokens?: number | null
  readonly native_total_ms?: number | null
}

/** Below a process's folder for what it keeps. */
export const METRICS_FOLDER = 'perf'
export const METRICS_FILE = 'runs.jsonl'

/** Names one measured operation. */
export const newRunId = (): string => randomBytes(8).toString('hex')

/**
 * Notes how well one operation of a model went, as a line of a local file that helps to find out why
 * something is slow. It does nothing unless the person has switched that on, so callers needn't ask.
 */
export class MetricsRecorder {
  readonly enabled: boolean
  readonly verbose: boolean
  readonly rotateBytesDefault = 10 * MIB
  readonly #filePath: string = ''
  readonly #marks = new Map<string, number>()
  #buf: Fields = {}
  #tokens = 0
  #firstTokenAt: number | null = null

  /** Fails when the folder can't be made. */
  constructor(
    enabled: boolean,
    baseDir: string | null | undefined,
    runId: string,
    { verbose = false }: { readonly verbose?: boolean } = {},
  ) {
    this.enabled = enabled
    this.verbose = verbose
    if (!enabled) return
    const folder = join(baseDir || process.cwd(), METRICS_FOLDER)
    mkdirSync(folder, { recursive: true })
    this.#filePath = join(folder, METRICS_FILE)
    this.#buf = {
      run_id: runId,
      started_at: new Date().toISOString(),
      pid: process.pid,
      platform: platform(),
      arch: arch(),
      app_version: process.env.APP_VERSION || 'dev',
      hostname: hostname(),
    }
  }

  getFilePath(): string {
    return this.#filePath
  }

  set(fields: Fields): void {
    if (this.enabled) this.#buf = { ...this.#buf, ...fields }
  }

  /** Totals that the model server reported; what it didn't is left out. */
  setNativeTotals(tokens?: number | null, ttftMs?: number | null, totalMs?: number | null): void {
    this.set({
      ...(isKnown(tokens) && { model_tokens: tokens }),
      ...(isKnown(ttftMs) && { model_ttft_ms: ttftMs }),
      ...(isKnown(totalMs) && { model_total_ms: totalMs }),
      ...(isKnown(tokens) && isKnown(totalMs) && totalMs > 0 && { model_tps: tokens / (totalMs / 1000) }),
    })
  }

  /** The marks "gen_start" and "gen_end" stand around what a model writes. */
  mark(name: string): void {
    if (!this.enabled) return
    const now = performance.now()
    this.#marks.set(name, now)
    if (!this.verbose) return
    logger.debug(`Marking ${name}`)
    if (name === 'gen_end') logger.debug(`gen_end at ${now}`)
  }

  /** Milliseconds since a mark. */
  since(name: string): number | undefined {
    const at = this.#marks.get(name)
    return at === undefined ? undefined : performance.now() - at
  }

  incTokens(count = 1): void {
    if (this.enabled) this.#tokens += count
  }

  noteFirstToken(): void {
    if (this.enabled) this.#firstTokenAt ??= performance.now()
  }

  markFirstTokenNow(): void {
    this.noteFirstToken()
  }

  hasFirstToken(): boolean {
    return this.#firstTokenAt !== null
  }

  /** The process's memory at this moment. */
  snapshotMemory(prefix = ''): void {
    if (!this.enabled) return
    const { rss, heapUsed, external } = process.memoryUsage()
    this.set({
      [`${prefix}rss_bytes`]: rss,
      [`${prefix}heap_used_bytes`]: heapUsed,
      [`${prefix}external_bytes`]: external,
    })
  }

  /** Writes the line. What can't be written is only logged. */
  async finalize(
    extra: Fields & NativeFields = {},
    { rotate_bytes = this.rotateBytesDefault, sync = false } = {},
  ): Promise<Outcome> {
    if (!this.enabled) return { filePath: '', metrics: {} }
    const metrics = this.#complete(extra)
    const line = JSON.stringify(metrics) + EOL
    this.#rotate(rotate_bytes)
    if (sync) {
      try {
        appendFileSync(this.#filePath, line)
      } catch (error) {
        logger.error('sync write failed', error)
      }
    } else {
      await appendFile(this.#filePath, line).catch((error: unknown) =>
        logger.error('async write failed', error),
      )
    }
    if (this.verbose) logger.info(`Finalized metrics to ${this.#filePath}`, metrics)
    return { filePath: this.#filePath, metrics }
  }

  #complete({ native_ttft_ms, native_tokens, native_total_ms, ...extra }: Fields & NativeFields): Fields {
    const [start, end] = [this.#marks.get('gen_start'), this.#marks.get('gen_end')]
    const between = (from: number | undefined, to: number | null | undefined) =>
      isKnown(from) && isKnown(to) ? to - from : null
    const ttft = native_ttft_ms ?? between(start, this.#firstTokenAt)
    const tokens = native_tokens ?? this.#tokens
    const total = native_total_ms ?? between(start, end)
    return {
      ...this.#buf,
      finished_at: new Date().toISOString(),
      ...(tokens > 0 && { tokens_streamed: tokens }),
      ...(isKnown(ttft) && { ttft_ms: ttft }),
      ...(isKnown(total) && total > 0 && { tps: (1000 * tokens) / total }),
      ...extra,
    }
  }

  /** Puts a file aside that has grown too large. It doesn't wait, as a process may be about to end. */
  #rotate(limit: number): void {
    try {
      const size = statSync(this.#filePath, { throwIfNoEntry: false })?.size ?? 0
      if (size > limit) renameSync(this.#filePath, this.#filePath.replace(/\.jsonl$/, `.${Date.now()}.jsonl`))
    } catch (error) {
      if (this.verbose) logger.warn('rotate failed', error)
    }
  }
}

/** The recorder of a new operation. Without a folder for the notes nothing is noted: they matter less than it. */
export const openMetricsRecorder = (
  isOn: boolean,
  folder: string,
  { verbose = false, runId = newRunId() } = {},
): MetricsRecorder => {
  try {
    return new MetricsRecorder(isOn, folder, runId, { verbose })
  } catch (error) {
    logger.error('The metrics have no folder:', error)
    return new MetricsRecorder(false, folder, runId)
  }
}

const isKnown = (value: number | null | undefined): value is number => value !== null && value !== undefined
