import { LogLineSplitter } from '../process/index.ts'
import type { ProcessMemoryMeasurement } from '../server/process-memory.ts'
import { type LlamaLogEvent, parseLlamaLogLine } from './log-events.ts'

/** Memory of the graphics card and of the computer. */
export interface Placement {
  deviceMiB: number
  hostMiB: number
}

interface KvCache {
  readonly kind: 'full' | 'swa' | 'global'
  readonly mib: number
  readonly cells: number
  readonly layers: number
  readonly kType: string
  readonly vType: string
}

interface ProjectorEncoder {
  modality: string
  projector?: string
  readonly backend: string
  readonly compute: Placement
}

/** What a server that is ready now allocated, and where. All sizes in MiB. */
export interface LaunchReport {
  devices: Omit<Extract<LlamaLogEvent, { type: 'device' }>, 'type'>[]
  params?: number
  fileMiB?: number
  bitsPerWeight?: number
  swaWindow?: number
  layers?: { offloaded: number; total: number }
  weights: Placement
  kvPlacement: Placement
  compute: Placement
  /** Of the weights, what stays in the file until it is needed. */
  lazyReadMiB: number
  kv: KvCache[]
  slots?: { count: number; ctxPerSlot: number }
  promptCacheLimitMiB?: number
  checkpoints?: { max: number; minSpacing: number }
  /** What the server expected before it loaded the model. */
  projection?: Placement & { projectorMiB?: number }
  encoders: ProjectorEncoder[]
  measured?: ProcessMemoryMeasurement | null
}

export interface Phase {
  readonly phase: string
  readonly ms: number
}

/** Whether a buffer, or what an encoder runs on, belongs to the computer and not to the graphics card. */
export const isHostBuffer = (name: string): boolean => /^CPU|_Host$|^BLAS$/.test(name)

const add = (placement: Placement, buffer: string, mib: number): void => {
  placement[isHostBuffer(buffer) ? 'hostMiB' : 'deviceMiB'] += mib
}

const nothing = (): Placement => ({ deviceMiB: 0, hostMiB: 0 })

/** Gathers the report of one launch from the server's log. */
export class LlamaLaunchReportCollector {
  readonly #lines = new LogLineSplitter()
  readonly #report: LaunchReport = {
    devices: [],
    weights: nothing(),
    kvPlacement: nothing(),
    compute: nothing(),
    lazyReadMiB: 0,
    kv: [],
    encoders: [],
  }
  readonly #stages: { readonly stage: string; readonly elapsedUs: number }[] = []
  #lastElapsedUs: number | null = null
  #kvKind: KvCache['kind'] = 'full'
  #breakdowns = 0

  feed(chunk: string): void {
    for (const line of this.#lines.push(chunk)) this.#take(line)
  }

  build(): LaunchReport {
    for (const line of this.#lines.flush()) this.#take(line)
    return this.#report
  }

  /** How long the server took for each stage, by its own clock. */
  serverPhases(): Phase[] {
    if (this.#lastElapsedUs === null) return []
    const marks = [{ stage: 'process start', elapsedUs: 0 }, ...this.#stages]
    if (marks.at(-1)?.stage !== 'ready') marks.push({ stage: '', elapsedUs: this.#lastElapsedUs })
    return marks.slice(1).map(({ elapsedUs }, index) => {
      const { stage = '', elapsedUs: before = 0 } = marks[index] ?? {}
      return { phase: stage, ms: (elapsedUs - before) / 1000 }
    })
  }

  #take(line: string): void {
    const { elapsedUs, events } = parseLlamaLogLine(line)
    if (elapsedUs !== null) this.#lastElapsedUs = elapsedUs
    for (const event of events) {
      if (event.type !== 'stage') this.#note(event)
      else if (elapsedUs !== null && this.#stages.at(-1)?.stage !== event.stage)
        this.#stages.push({ stage: event.stage, elapsedUs })
    }
  }

  #note(event: Exclude<LlamaLogEvent, { type: 'stage' }>): void {
    const report = this.#report
    const encoder = report.encoders.at(-1)
    switch (event.type) {
      case 'device': {
        const { type, ...device } = event
        if (device.name !== 'CPU' && device.totalMiB > 0) report.devices.push(device)
        return
      }
      case 'modelParams':
        report.params = event.params
        return
      case 'modelFileSize':
        report.fileMiB = event.mib
        report.bitsPerWeight = event.bitsPerWeight
        return
      case 'swaWindow':
        report.swaWindow = event.tokens
        return
      case 'layersOffloaded':
        report.layers = { offloaded: event.offloaded, total: event.total }
        return
      case 'slotContext':
        report.slots = { count: event.slots, ctxPerSlot: event.ctxPerSlot }
        return
      case 'promptCacheLimit':
        report.promptCacheLimitMiB = event.mib
        return
      case 'checkpointLimit':
        report.checkpoints = { max: event.max, minSpacing: event.minSpacing }
        return
      case 'modelBuffer':
        add(report.weights, event.buffer, event.mib)
        return
      case 'kvBuffer':
        add(report.kvPlacement, event.buffer, event.mib)
        return
      case 'computeBuffer':
        add(report.compute, event.buffer, event.mib)
        return
      case 'lazyTensor':
        report.lazyReadMiB += event.mib
        return
      case 'kvCacheKind':
        this.#kvKind = event.kind
        return
      case 'kvCache': {
        const { type, ...cache } = event
        report.kv.push({ kind: this.#kvKind, ...cache })
        this.#kvKind = 'full'
        return
      }
      // The server prints the table again when it ends.
      case 'memoryBreakdownStart':
        this.#breakdowns++
        return
      case 'memoryBreakdownDevice':
        if (this.#breakdowns === 1) this.#projection.deviceMiB += event.selfMiB
        return
      case 'memoryBreakdownHost':
        if (this.#breakdowns === 1) this.#projection.hostMiB += event.selfMiB
        return
      case 'projectorEstimate':
        this.#projection.projectorMiB = event.mib
        return
      case 'projectorEncoder':
        report.encoders.push({ modality: 'unknown', backend: event.backend, compute: nothing() })
        return
      case 'projectorModality':
        if (encoder) encoder.modality = event.modality
        return
      case 'projectorType':
        if (encoder) encoder.projector = event.projector
        return
      case 'projectorComputeBuffer':
        if (encoder) add(encoder.compute, event.buffer, event.mib)
    }
  }

  get #projection(): Placement & { projectorMiB?: number } {
    this.#report.projection ??= nothing()
    return this.#report.projection
  }
}
