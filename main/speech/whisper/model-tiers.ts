import type { GpuVendors } from '#main/model-runtime/builds'
import type { DeviceCapabilities } from '#shared/models'
import {
  DEFAULT_WHISPER_MODEL_ID,
  WHISPER_MODELS,
  WHISPER_SMALL_TIER_MIN_CORES,
  WHISPER_SMALL_TIER_MIN_RAM_MB,
  WHISPER_TINY_TIER_MAX_CORES,
  WHISPER_TINY_TIER_MAX_RAM_MB,
  WHISPER_TURBO_TIER_MIN_UNIFIED_RAM_MB,
  WHISPER_TURBO_TIER_MIN_VRAM_MB,
  type WhisperModelId,
} from '#shared/speech'

/** From the smallest to the best. */
const WHISPER_MODEL_LADDER = Object.keys(WHISPER_MODELS) as readonly WhisperModelId[]

type Computer = Pick<DeviceCapabilities, 'platform' | 'architecture' | 'cpuCores' | 'ramMb'>

/** What this computer gets unless somebody chooses. Memory or cores that nobody knows are taken to be enough. */
export const resolveWhisperModelId = ({
  ramMb,
  cpuCores,
}: Pick<Computer, 'ramMb' | 'cpuCores'>): WhisperModelId =>
  (ramMb > 0 && ramMb <= WHISPER_TINY_TIER_MAX_RAM_MB) ||
  (cpuCores > 0 && cpuCores <= WHISPER_TINY_TIER_MAX_CORES)
    ? 'whisper-tiny-q5_1'
    : DEFAULT_WHISPER_MODEL_ID

/** The largest that this computer can run while somebody waits for it. */
export const resolveMaxWhisperModelId = (
  computer: Computer,
  { vendors, vramMb }: { readonly vendors: GpuVendors; readonly vramMb: number | null },
): WhisperModelId => {
  const { platform, architecture, cpuCores, ramMb } = computer
  const defaultId = resolveWhisperModelId(computer)
  if (defaultId !== DEFAULT_WHISPER_MODEL_ID) return defaultId
  const isAppleSilicon = platform === 'mac' && architecture === 'arm64'
  const hasFastCard = vendors.has('nvidia') || vendors.has('amd')
  if (
    (isAppleSilicon && ramMb >= WHISPER_TURBO_TIER_MIN_UNIFIED_RAM_MB) ||
    (hasFastCard && (vramMb ?? 0) >= WHISPER_TURBO_TIER_MIN_VRAM_MB)
  )
    return 'whisper-large-v3-turbo-q5_0'
  return cpuCores >= WHISPER_SMALL_TIER_MIN_CORES && ramMb >= WHISPER_SMALL_TIER_MIN_RAM_MB
    ? 'whisper-small-q5_1'
    : defaultId
}

export const runnableWhisperModels = (maxId: WhisperModelId): readonly WhisperModelId[] =>
  WHISPER_MODEL_LADDER.slice(0, WHISPER_MODEL_LADDER.indexOf(maxId) + 1)

/** What somebody chose, if this computer can run it. "auto" is the name of no model. */
export const resolveChosenWhisperModelId = (
  choice: string | null | undefined,
  defaultId: WhisperModelId,
  maxId: WhisperModelId,
): WhisperModelId => runnableWhisperModels(maxId).find((id) => id === choice) ?? defaultId

/** Nobody waits for a chosen model: until it is here, the usual one serves. */
export const selectLaunchWhisperModel = (
  defaultId: WhisperModelId,
  chosenId: WhisperModelId,
  isDownloaded: (modelId: WhisperModelId) => boolean,
): { readonly launch: WhisperModelId; readonly prefetch?: WhisperModelId } =>
  chosenId === defaultId || isDownloaded(chosenId)
    ? { launch: chosenId }
    : { launch: defaultId, prefetch: chosenId }
