import { type KvCacheType, LLAMA_GPU_FIT_TARGET_MIB, LLAMA_SLOT_CONTEXT } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import type { LlamaLaunchConfig } from './records.ts'

/** How many tokens a graphics card reads at once. */
const LLAMA_GPU_BATCH_SIZE = 2048
const LLAMA_GPU_UBATCH_SIZE = 512

/** How much of the computer's memory, in MiB, the server may use to remember conversations: a tenth. */
export const resolvePromptCacheRamMiB = (totalMemoryBytes: number): number =>
  Math.round(Math.min(8192, Math.max(1024, totalMemoryBytes / 1024 ** 2 / 10)))

export interface CommandLineOptions {
  readonly port: number
  /** The build is to run without a graphics card. */
  readonly forceCpu: boolean
  readonly cacheTypeK: KvCacheType
  readonly cacheTypeV: KvCacheType
  readonly totalMemoryBytes: number
}

/** Whether the server finds out itself how much it can hold. */
export const isFitted = ({ fitMinContextSize }: LlamaLaunchConfig, forceCpu: boolean): boolean =>
  !forceCpu && fitMinContextSize !== undefined

/** What the server is started with. */
export const buildArgs = (
  config: LlamaLaunchConfig,
  rung: LlamaLaunchCandidate,
  { port, forceCpu, cacheTypeK, cacheTypeV, totalMemoryBytes }: CommandLineOptions,
): string[] => {
  const { contextSize = LLAMA_SLOT_CONTEXT, parallel = 1, slotSavePath, projectorPath } = config
  const cacheRam = config.promptCacheRamMiB ?? resolvePromptCacheRamMiB(totalMemoryBytes)
  const { fitTargetMiB = LLAMA_GPU_FIT_TARGET_MIB, projectorReserveMiB = 0 } = config
  const fitTarget = rung.accelerator === 'vulkan' ? Math.max(fitTargetMiB, projectorReserveMiB) : fitTargetMiB
  const args: (string | number)[] = [
    ...['-m', config.modelPath],
    ...['--host', config.host ?? '127.0.0.1'],
    ...['--port', port],
    ...(isFitted(config, forceCpu) ? [] : ['-c', contextSize]),
    ...['-ngl', forceCpu ? 0 : rung.gpuLayers],
    ...['--parallel', parallel],
    '--jinja',
    ...['--cache-ram', cacheRam],
    ...['-lv', 4],
    ...(slotSavePath ? ['--slot-save-path', slotSavePath, '--swa-full'] : []),
    ...(cacheTypeK === 'f16' ? [] : ['-ctk', cacheTypeK]),
    ...(cacheTypeV === 'f16' ? [] : ['-ctv', cacheTypeV]),
    ...(projectorPath ? ['--mmproj', projectorPath] : []),
    ...(forceCpu
      ? ['--device', 'none']
      : [
          ...['-fit', 'on', '-fitt', fitTarget],
          ...(config.fitMinContextSize === undefined ? [] : ['-fitc', config.fitMinContextSize]),
          ...['-b', config.batchSize ?? LLAMA_GPU_BATCH_SIZE],
          ...['-ub', config.ubatchSize ?? LLAMA_GPU_UBATCH_SIZE],
          ...(config.lazyReads ? ['--lazy-mode', 'on'] : []),
          ...(rung.args ?? []),
        ]),
    ...(parallel > 1 ? ['--kv-unified'] : []),
  ]
  return args.map(String)
}
