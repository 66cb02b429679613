/** What everybody who works with `whisper-server` agrees on, the program that writes down what people say. */
export interface WhisperFlavor {
  readonly label: string
  readonly platform: 'windows' | 'mac'
  readonly arch: 'x64' | 'arm64'
  readonly accelerator: 'cpu' | 'vulkan' | 'opencl' | 'metal' | 'cuda'
  /** Shipped with the application, or fetched where it helps. */
  readonly distribution: 'bundled' | 'download'
  /** File name of the build's archive; "{tag}" stands for the build's tag. */
  readonly archive: string
  readonly sizeMb?: number
}

export const WHISPER_FLAVORS = {
  'win-cpu-x64': {
    label: 'Windows · CPU · x64',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'whisper-bin-x64.zip',
  },
  'win-cpu-arm64': {
    label: 'Windows · CPU · arm64 (Snapdragon)',
    platform: 'windows',
    arch: 'arm64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'whisper-{tag}-bin-win-cpu-arm64.zip',
  },
  'win-vulkan-x64': {
    label: 'Windows · Vulkan · x64 (any GPU)',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'vulkan',
    distribution: 'bundled',
    archive: 'whisper-{tag}-bin-win-vulkan-x64.zip',
  },
  'win-opencl-adreno-arm64': {
    label: 'Windows · OpenCL Adreno · arm64 (Snapdragon GPU)',
    platform: 'windows',
    arch: 'arm64',
    accelerator: 'opencl',
    distribution: 'bundled',
    archive: 'whisper-{tag}-bin-win-opencl-adreno-arm64.zip',
  },
  'mac-metal-arm64': {
    label: 'macOS · Metal · Apple Silicon',
    platform: 'mac',
    arch: 'arm64',
    accelerator: 'metal',
    distribution: 'bundled',
    archive: 'whisper-{tag}-bin-mac-metal-arm64.tar.gz',
  },
  'mac-x64': {
    label: 'macOS · CPU · Intel',
    platform: 'mac',
    arch: 'x64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'whisper-{tag}-bin-mac-x64.tar.gz',
  },
  'win-cuda-x64': {
    label: 'Windows · CUDA · x64 (NVIDIA GPU)',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'cuda',
    distribution: 'download',
    archive: 'whisper-{tag}-bin-win-cuda-x64.zip',
    sizeMb: 630,
  },
} as const satisfies Record<string, WhisperFlavor>

export type WhisperFlavorId = keyof typeof WHISPER_FLAVORS

export interface WhisperModel {
  readonly label: string
  /** Without this file in its folder the model isn't whole. */
  readonly validationFile: string
  readonly sizeMb: number
}

/** From the smallest to the best. */
export const WHISPER_MODELS = {
  'whisper-tiny-q5_1': {
    label: 'Whisper Tiny (multilingual)',
    validationFile: 'ggml-tiny-q5_1.bin',
    sizeMb: 31,
  },
  'whisper-base-q5_1': {
    label: 'Whisper Base (multilingual)',
    validationFile: 'ggml-base-q5_1.bin',
    sizeMb: 57,
  },
  'whisper-small-q5_1': {
    label: 'Whisper Small (multilingual)',
    validationFile: 'ggml-small-q5_1.bin',
    sizeMb: 182,
  },
  'whisper-large-v3-turbo-q5_0': {
    label: 'Whisper Large v3 Turbo (multilingual)',
    validationFile: 'ggml-large-v3-turbo-q5_0.bin',
    sizeMb: 547,
  },
} as const satisfies Record<string, WhisperModel>

export type WhisperModelId = keyof typeof WHISPER_MODELS

/** The name of the program in every build; Windows adds ".exe". */
export const WHISPER_SERVER_EXE = 'whisper-server'
export const DEFAULT_WHISPER_MODEL_ID: WhisperModelId = 'whisper-base-q5_1'
/** Tells speech from silence; shipped with the application. */
export const WHISPER_VAD_MODEL_FILE = 'ggml-silero-v5.1.2.bin'

/** Computers with no more than one of these two get the smallest model. */
export const WHISPER_TINY_TIER_MAX_RAM_MB = 6144
export const WHISPER_TINY_TIER_MAX_CORES = 3
/** The small model needs both. */
export const WHISPER_SMALL_TIER_MIN_CORES = 8
export const WHISPER_SMALL_TIER_MIN_RAM_MB = 12_288
/** The large one needs a graphics card with so much memory, or so much of an Apple Silicon computer. */
export const WHISPER_TURBO_TIER_MIN_VRAM_MB = 4096
export const WHISPER_TURBO_TIER_MIN_UNIFIED_RAM_MB = 16_384

export const WHISPER_FLASH_ATTENTION = true
export const WHISPER_VAD_ENABLED = true
export const WHISPER_VAD_THRESHOLD = 0.5
export const WHISPER_DECODE = {
  temperature: 0,
  beamSize: 1,
  bestOf: 1,
  noSpeechThreshold: 0.6,
  suppressNonSpeechTokens: true,
  noTimestamps: false,
}
export const WHISPER_INFERENCE_TIMEOUT_MS = 120_000
export const WHISPER_READY_TIMEOUT_MS = 120_000

/** Which builds and models are wanted, and where they are. */
export interface WhisperSource {
  /** Of every flavour without a tag of its own. */
  readonly binaryTag: string
  readonly cudaTag: string
  /** What the archive of the CUDA build must be, in hexadecimal. Without it that build is never fetched. */
  readonly cudaSha256: string | undefined
  /** Both without a trailing "/". */
  readonly buildsUrl: string
  readonly modelsUrl: string
}

/** Both below the download host. */
export const WHISPER_BUILDS_PATH = '/voice/runtimes'
export const WHISPER_MODELS_PATH = '/voice/whisper'

const withoutSlashes = (url: string): string => url.replace(/\/+$/, '')

/** `downloadUrl` is the host of everything that Norvanta downloads when it is needed. */
export const readWhisperSource = (
  environment: Partial<Record<string, string>>,
  downloadUrl: string,
): WhisperSource => {
  const binaryTag = environment.WHISPER_BINARY_TAG || 'b4938'
  return {
    binaryTag,
    cudaTag: environment.WHISPER_CUDA_TAG || binaryTag,
    cudaSha256: environment.WHISPER_CUDA_SHA256 || undefined,
    buildsUrl: withoutSlashes(environment.WHISPER_BINARY_CDN_BASE_URL || downloadUrl + WHISPER_BUILDS_PATH),
    modelsUrl: withoutSlashes(environment.WHISPER_MODEL_CDN_BASE_URL || downloadUrl + WHISPER_MODELS_PATH),
  }
}

export const isWhisperDownloadFlavor = (id: WhisperFlavorId): boolean =>
  WHISPER_FLAVORS[id].distribution === 'download'

/** The tag of the build that a flavour is to be. */
export const whisperFlavorTag = (id: WhisperFlavorId, source: WhisperSource): string =>
  id === 'win-cuda-x64' ? source.cudaTag : source.binaryTag

/** Where the flavour's archive is, also that of one which is shipped. */
export const whisperArchiveUrl = (
  id: WhisperFlavorId,
  source: WhisperSource,
  base = source.buildsUrl,
): string => {
  const tag = whisperFlavorTag(id, source)
  return `${withoutSlashes(base)}/${tag}/${WHISPER_FLAVORS[id].archive.replace('{tag}', tag)}`
}

/** Where the flavour's archive is; null for what nobody downloads. */
export const whisperDownloadUrl = (
  id: string,
  source: WhisperSource,
  base = source.buildsUrl,
): string | null => {
  if (!Object.hasOwn(WHISPER_FLAVORS, id)) return null
  const flavor = id as WhisperFlavorId
  return isWhisperDownloadFlavor(flavor) ? whisperArchiveUrl(flavor, source, base) : null
}

export const whisperModelUrl = (id: WhisperModelId, source: WhisperSource, base = source.modelsUrl): string =>
  `${withoutSlashes(base)}/${id}.zip`

/** How many threads the server gets: half of the computer's, since people work on while it writes. */
export const resolveWhisperThreads = (cores: number): number =>
  Number.isFinite(cores) && cores > 0 ? Math.min(8, Math.max(2, Math.floor(cores / 2))) : 2
