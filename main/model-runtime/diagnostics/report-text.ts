import { LLAMA_FLAVORS, type LlamaAccelerator, type LlamaFlavorId } from '#shared/models'
import { isHostBuffer, type LaunchReport, type Placement } from './launch-report.ts'

/** One build that was tried. */
export interface LlamaLaunchAttempt {
  readonly flavorId: LlamaFlavorId
  readonly accelerator: LlamaAccelerator
  readonly forceCpu: boolean
  readonly outcome: 'ready' | 'failed' | 'skipped'
  readonly stage?: string
  readonly reason?: string
}

const whole = (mib: number) => Math.round(mib)
const tenths = (mib: number) => Math.round(mib * 10) / 10

const placed = (what: string, { deviceMiB, hostMiB }: Placement) =>
  `${what} GPU ${whole(deviceMiB)} + host ${whole(hostMiB)} MiB`

const attemptText = ({ flavorId, forceCpu, outcome, stage }: LlamaLaunchAttempt): string => {
  const name = forceCpu && LLAMA_FLAVORS[flavorId].accelerator !== 'cpu' ? ' (CPU-forced)' : ''
  const how = outcome === 'failed' ? `failed at "${stage ?? 'unknown stage'}"` : outcome
  return `${flavorId}${name} ${how}`
}

const modelText = ({ params, fileMiB, bitsPerWeight, layers }: LaunchReport): string[] => {
  const parts = [
    ...(params === undefined
      ? []
      : [params >= 1e9 ? `${(params / 1e9).toFixed(2)}B params` : `${Math.round(params / 1e6)}M params`]),
    ...(fileMiB === undefined ? [] : [`${(fileMiB / 1024).toFixed(2)} GiB file (${bitsPerWeight} BPW)`]),
    ...(layers ? [`${layers.offloaded}/${layers.total} layers on GPU`] : []),
  ]
  return parts.length > 0 ? [`model: ${parts.join(', ')}`] : []
}

const kvNames = { full: 'KV', swa: 'SWA', global: 'KV global' } as const

const allocationText = (report: LaunchReport): string => {
  const lazy =
    report.lazyReadMiB > 0
      ? ` (${whole(report.lazyReadMiB)} MiB of host mapped from the file, read lazily)`
      : ''
  const caches = report.kv.map(({ kind, mib, cells, layers, kType, vType }) => {
    const window = kind === 'swa' && report.swaWindow ? `; window ${report.swaWindow}` : ''
    return `${kvNames[kind]} ${whole(mib)} MiB (${cells} cells × ${layers} layers, ${kType}/${vType}${window})`
  })
  return `allocated by llama.cpp: ${[
    placed('weights', report.weights) + lazy,
    ...(caches.length > 0 ? [caches.join(' + ')] : []),
    placed('KV on', report.kvPlacement),
    placed('compute', report.compute),
    ...report.encoders.map(({ modality, projector = 'unknown', backend, compute }) =>
      placed(`${modality} encoder (${projector} on ${backend}) compute`, compute),
    ),
  ].join('; ')}`
}

const measuredText = ({ measured }: LaunchReport): string => {
  if (!measured) return 'measured: process memory not measured on this platform'
  if (measured.source === 'macOS') {
    const { ownedMiB, mappedFilesResidentMiB: mapped } = measured
    return `measured by macOS: ${tenths(ownedMiB + mapped)} MiB resident = ${tenths(ownedMiB)} MiB owned by the process + ${tenths(mapped)} MiB of mapped files (the model)`
  }
  const { workingSetMiB, privateWorkingSetMiB, gpu } = measured
  const own = privateWorkingSetMiB === undefined ? '' : ` (${tenths(privateWorkingSetMiB)} MiB private)`
  const graphics = gpu
    ? `GPU dedicated ${tenths(gpu.dedicatedMiB)} + shared ${tenths(gpu.sharedMiB)} MiB`
    : 'GPU memory not reported'
  return `measured by Windows: working set ${tenths(workingSetMiB)} MiB${own}; ${graphics}`
}

const limitsText = ({ slots, promptCacheLimitMiB, checkpoints }: LaunchReport): string =>
  `limits: ${[
    ...(slots ? [`slot ctx ${slots.ctxPerSlot} × ${slots.count}`] : []),
    promptCacheLimitMiB === undefined
      ? 'prompt cache not reported'
      : `prompt cache ≤ ${whole(promptCacheLimitMiB)} MiB`,
    ...(checkpoints ? [`checkpoints ≤ ${checkpoints.max} (spacing ${checkpoints.minSpacing})`] : []),
  ].join(', ')}`

/** What the server allocated, in one line of the log. */
export const formatLaunchReport = (
  report: LaunchReport,
  elapsedMs: number,
  attempts: readonly LlamaLaunchAttempt[],
): string =>
  `[LlamaLaunchReport] ${[
    `${attempts.at(-1)?.flavorId ?? 'llama-server'} ready in ${(elapsedMs / 1000).toFixed(1)}s`,
    ...(attempts.length > 1 ? [`ladder: ${attempts.map(attemptText).join(' → ')}`] : []),
    ...report.devices.map(
      ({ name, description, totalMiB, freeMiB }) =>
        `reported by driver: ${name} "${description}" ${totalMiB} MiB, ${freeMiB} MiB free`,
    ),
    ...modelText(report),
    allocationText(report),
    measuredText(report),
    limitsText(report),
  ].join(' | ')}`

const difference = (measured: number, projected: number): string => {
  const by = measured - projected
  const sign = by < 0 ? '−' : '+'
  const percent = ((Math.abs(by) / projected) * 100).toFixed(1)
  return `measured − projected: ${sign}${tenths(Math.abs(by))} MiB (${sign}${percent}%)`
}

/** How well the server foresaw what it needs; null when it said nothing before. */
export const formatLaunchFit = ({ projection, encoders, measured }: LaunchReport): string | null => {
  if (!projection) return null
  const { deviceMiB: device, hostMiB: host, projectorMiB = 0 } = projection
  const plus = projection.projectorMiB === undefined ? '' : ` + projector ${tenths(projectorMiB)}`
  const line = (...parts: string[]) => `[LlamaLaunchFit] ${parts.join(' | ')}`
  if (measured?.source !== 'Windows') {
    const projected = device + host + projectorMiB
    const expected = `projected by llama.cpp before load: ${tenths(projected)} MiB = language model GPU ${tenths(device)} + host ${tenths(host)}${plus}`
    if (!measured) return line(expected, 'measured: process memory not measured on this platform')
    const resident = measured.ownedMiB + measured.mappedFilesResidentMiB
    return line(
      expected,
      `measured by macOS after load: ${tenths(resident)} MiB resident`,
      difference(resident, projected),
    )
  }
  if (device === 0) {
    const projected = host + projectorMiB
    return line(
      `projected by llama.cpp before load: host ${tenths(projected)} MiB = language model ${tenths(host)}${plus}`,
      `measured by Windows after load: working set ${tenths(measured.workingSetMiB)} MiB`,
      difference(measured.workingSetMiB, projected),
    )
  }
  const isProjectorOnGpu = encoders.some(({ backend }) => !isHostBuffer(backend))
  const projected = device + (isProjectorOnGpu ? projectorMiB : 0)
  const expected = `projected by llama.cpp before load: GPU ${tenths(projected)} MiB = language model ${tenths(device)}${isProjectorOnGpu ? plus : ''}; host ${tenths(host)}${isProjectorOnGpu ? '' : plus} not compared`
  if (!measured.gpu) return line(expected, 'measured: GPU memory not reported by Windows')
  const { dedicatedMiB, sharedMiB } = measured.gpu
  const total = dedicatedMiB + sharedMiB
  return line(
    expected,
    `measured by Windows after load: GPU ${tenths(total)} MiB = dedicated ${tenths(dedicatedMiB)} + shared ${tenths(sharedMiB)}`,
    difference(total, projected),
  )
}

/** What makes the server slower than it could be. A launch without the graphics card is meant to be slow. */
export const launchReportWarnings = ({ layers, encoders }: LaunchReport, forceCpu: boolean): string[] =>
  forceCpu
    ? []
    : [
        ...(layers && layers.offloaded < layers.total
          ? [
              `only ${layers.offloaded}/${layers.total} layers are on the GPU: the rest run on the CPU, and every token moves activations between the two`,
            ]
          : []),
        ...encoders
          .filter(({ backend }) => isHostBuffer(backend))
          .map(
            ({ modality }) => `the ${modality} encoder runs on the CPU, so encoding that input will be slow`,
          ),
      ]
