import { loadStageOf } from './log-lines.ts'

/** Numbers and texts that a line of the server's log tells. */
export type LlamaLogEvent =
  | { readonly type: 'stage'; readonly stage: string }
  | {
      readonly type: 'device'
      readonly name: string
      readonly description: string
      readonly totalMiB: number
      readonly freeMiB: number
    }
  | { readonly type: 'modelParams'; readonly params: number }
  | { readonly type: 'modelFileSize'; readonly mib: number; readonly bitsPerWeight: number }
  | { readonly type: 'swaWindow'; readonly tokens: number }
  | { readonly type: 'layersOffloaded'; readonly offloaded: number; readonly total: number }
  | {
      readonly type: 'modelBuffer' | 'kvBuffer' | 'computeBuffer' | 'projectorComputeBuffer'
      readonly buffer: string
      readonly mib: number
    }
  | { readonly type: 'lazyTensor'; readonly name: string; readonly mib: number }
  | { readonly type: 'kvCacheKind'; readonly kind: 'swa' | 'global' }
  | {
      readonly type: 'kvCache'
      readonly mib: number
      readonly cells: number
      readonly layers: number
      readonly kType: string
      readonly vType: string
    }
  | { readonly type: 'memoryBreakdownStart' }
  | {
      readonly type: 'memoryBreakdownDevice'
      readonly device: string
      readonly totalMiB: number
      readonly freeMiB: number
      readonly selfMiB: number
    }
  | { readonly type: 'memoryBreakdownHost'; readonly buffer: string; readonly selfMiB: number }
  | { readonly type: 'slotContext'; readonly slots: number; readonly ctxPerSlot: number }
  | { readonly type: 'promptCacheLimit'; readonly mib: number }
  | { readonly type: 'checkpointLimit'; readonly max: number; readonly minSpacing: number }
  | { readonly type: 'projectorEstimate'; readonly mib: number }
  | { readonly type: 'projectorEncoder'; readonly backend: string }
  | { readonly type: 'projectorModality'; readonly modality: string }
  | { readonly type: 'projectorType'; readonly projector: string }

const units: Readonly<Record<string, number>> = { K: 1e3, M: 1e6, B: 1e9, T: 1e12 }

type Row = readonly [form: RegExp, read: (parts: string[]) => LlamaLogEvent]

/** A buffer's size is told in the same words by several parts of the server. */
const buffer = (
  teller: string,
  kind: string,
  type: 'modelBuffer' | 'kvBuffer' | 'computeBuffer' | 'projectorComputeBuffer',
): Row => [
  new RegExp(`${teller}:\\s+(\\S+) ${kind} buffer size =\\s+([\\d.]+) MiB`),
  ([, name = '', mib]) => ({ type, buffer: name, mib: Number(mib) }),
]

const rows: readonly Row[] = [
  [
    /common_param:\s+- (\S+)\s*: (.*) \((\d+) MiB, (\d+) MiB free\)$/,
    ([, name = '', description = '', total, free]) => ({
      type: 'device',
      name,
      description,
      totalMiB: Number(total),
      freeMiB: Number(free),
    }),
  ],
  [
    /print_info: model params\s+= ([\d.]+) ([KMBT])/,
    ([, count, unit = '']) => ({ type: 'modelParams', params: Number(count) * (units[unit] ?? 1) }),
  ],
  [
    /print_info: file size\s+= ([\d.]+) (GiB|MiB) \(([\d.]+) BPW\)/,
    ([, size, unit, bits]) => ({
      type: 'modelFileSize',
      mib: Number(size) * (unit === 'GiB' ? 1024 : 1),
      bitsPerWeight: Number(bits),
    }),
  ],
  [/print_info: n_swa\s+= (\d+)/, ([, tokens]) => ({ type: 'swaWindow', tokens: Number(tokens) })],
  [
    /load_tensors: offloaded (\d+)\/(\d+) layers to GPU/,
    ([, offloaded, total]) => ({
      type: 'layersOffloaded',
      offloaded: Number(offloaded),
      total: Number(total),
    }),
  ],
  buffer('load_tensors', 'model', 'modelBuffer'),
  [
    /tensor (\S+) \(size = (\d+) MiB\) lazy read enabled/,
    ([, name = '', mib]) => ({ type: 'lazyTensor', name, mib: Number(mib) }),
  ],
  [
    /llama_kv_cache_iswa: creating\s+(non-SWA|SWA) KV cache/,
    ([, kind]) => ({ type: 'kvCacheKind', kind: kind === 'SWA' ? 'swa' : 'global' }),
  ],
  buffer('llama_kv_cache', 'KV', 'kvBuffer'),
  [
    /llama_kv_cache: size =\s+([\d.]+) MiB \(\s*(\d+) cells,\s+(\d+) layers.*K \((\w+)\).*V \((\w+)\)/,
    ([, mib, cells, layers, kType = '', vType = '']) => ({
      type: 'kvCache',
      mib: Number(mib),
      cells: Number(cells),
      layers: Number(layers),
      kType,
      vType,
    }),
  ],
  buffer('sched_reserve', 'compute', 'computeBuffer'),
  [/common_memory_breakdown_print: \| memory breakdown \[MiB\]/, () => ({ type: 'memoryBreakdownStart' })],
  [
    /common_memory_breakdown_print: \|\s+- (.+?)\s+\|\s*(\d+) = (\d+) \+ \(\s*(\d+) =\s*\d+ \+\s*\d+ \+\s*\d+\) \+\s*-?\d+\s*\|/,
    ([, device = '', total, free, self]) => ({
      type: 'memoryBreakdownDevice',
      device,
      totalMiB: Number(total),
      freeMiB: Number(free),
      selfMiB: Number(self),
    }),
  ],
  [
    /common_memory_breakdown_print: \|\s+- (.+?)\s+\|\s*(\d+) =\s*\d+ \+\s*\d+ \+\s*\d+\s*\|/,
    ([, name = '', self]) => ({ type: 'memoryBreakdownHost', buffer: name, selfMiB: Number(self) }),
  ],
  [
    /load_model: initializing, n_slots = (\d+), n_ctx_slot = (\d+)/,
    ([, slots, context]) => ({ type: 'slotContext', slots: Number(slots), ctxPerSlot: Number(context) }),
  ],
  [
    /prompt cache is enabled, size limit: (\d+) MiB/,
    ([, mib]) => ({ type: 'promptCacheLimit', mib: Number(mib) }),
  ],
  [
    /context checkpoints enabled, max = (\d+), min spacing = (\d+)/,
    ([, max, spacing]) => ({ type: 'checkpointLimit', max: Number(max), minSpacing: Number(spacing) }),
  ],
  [
    /\[mtmd\] estimated worst-case memory usage of mmproj is ([\d.]+) MiB/,
    ([, mib]) => ({ type: 'projectorEstimate', mib: Number(mib) }),
  ],
  [/clip_ctx: CLIP using (.+) backend/, ([, backend = '']) => ({ type: 'projectorEncoder', backend })],
  [/^--- (\w+) hparams ---/, ([, modality = '']) => ({ type: 'projectorModality', modality })],
  [/load_hparams: projector:\s+(\S+)/, ([, projector = '']) => ({ type: 'projectorType', projector })],
  buffer('reserve_compute_meta', 'compute', 'projectorComputeBuffer'),
]

export interface LlamaLogLine {
  /** Since the server's start, in microseconds; null for a line without a time. */
  readonly elapsedUs: number | null
  readonly text: string
  readonly events: readonly LlamaLogEvent[]
}

export const parseLlamaLogLine = (line: string): LlamaLogLine => {
  const [stamp = '', minutes, seconds, milliseconds, microseconds] =
    /^(\d+)\.(\d\d)\.(\d{3})\.(\d{3}) /.exec(line) ?? []
  const elapsedUs = stamp
    ? ((Number(minutes) * 60 + Number(seconds)) * 1000 + Number(milliseconds)) * 1000 + Number(microseconds)
    : null
  const stage = loadStageOf(line)
  const told = rows.flatMap(([form, read]) => {
    const parts = form.exec(line)
    return parts ? read([...parts]) : []
  })
  return {
    elapsedUs,
    text: line.slice(stamp.length),
    events: stage ? [{ type: 'stage', stage }, ...told] : told,
  }
}
