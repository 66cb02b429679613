/**
 * What everybody who works with `llama-server` agrees on, the program that runs language models on the
 * person's own computer.
 */

export type LlamaAccelerator = 'cpu' | 'vulkan' | 'opencl' | 'metal' | 'cuda' | 'openvino'

/** One build of the server, for one kind of computer. */
export interface LlamaFlavor {
  readonly label: string
  readonly platform: 'windows' | 'mac'
  readonly arch: 'x64' | 'arm64'
  readonly accelerator: LlamaAccelerator
  /** Shipped with the application, or fetched where it helps. */
  readonly distribution: 'bundled' | 'download'
  /** File name of the build's archive; "{tag}" stands for the build's tag. */
  readonly archive: string
  readonly sizeMb?: number
  /** What the archive must be, in hexadecimal. */
  readonly sha256?: string
}

export const LLAMA_FLAVORS = {
  'win-cpu-x64': {
    label: 'Windows · CPU · x64',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-win-cpu-x64.zip',
  },
  'win-vulkan-x64': {
    label: 'Windows · Vulkan · x64 (any GPU)',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'vulkan',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-win-vulkan-x64.zip',
  },
  'win-cpu-arm64': {
    label: 'Windows · CPU · arm64 (Snapdragon)',
    platform: 'windows',
    arch: 'arm64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-win-cpu-arm64.zip',
  },
  'win-opencl-adreno-arm64': {
    label: 'Windows · OpenCL Adreno · arm64 (Snapdragon GPU)',
    platform: 'windows',
    arch: 'arm64',
    accelerator: 'opencl',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-win-opencl-adreno-arm64.zip',
  },
  'mac-metal-arm64': {
    label: 'macOS · Metal · Apple Silicon',
    platform: 'mac',
    arch: 'arm64',
    accelerator: 'metal',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-macos-arm64.tar.gz',
  },
  'mac-x64': {
    label: 'macOS · CPU · Intel',
    platform: 'mac',
    arch: 'x64',
    accelerator: 'cpu',
    distribution: 'bundled',
    archive: 'llama-{tag}-bin-macos-x64.tar.gz',
  },
  'win-cuda-x64': {
    label: 'Windows · CUDA · x64 (NVIDIA GPU)',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'cuda',
    distribution: 'download',
    archive: 'llama-{tag}-bin-win-cuda-x64.zip',
    sizeMb: 500,
  },
  'win-openvino-x64': {
    label: 'Windows · OpenVINO · x64 (Intel GPU, experimental — disabled)',
    platform: 'windows',
    arch: 'x64',
    accelerator: 'openvino',
    distribution: 'download',
    archive: 'llama-{tag}-bin-win-openvino-x64.zip',
    sizeMb: 300,
  },
} as const satisfies Record<string, LlamaFlavor>

export type LlamaFlavorId = keyof typeof LLAMA_FLAVORS

/** The flavour as its type, with the fields that not every one has. */
export const llamaFlavor = (id: LlamaFlavorId): LlamaFlavor => LLAMA_FLAVORS[id]

/** Which builds are wanted, and where they are. */
export interface LlamaBuildSource {
  /** Of every flavour without a tag of its own. */
  readonly binaryTag: string
  readonly cudaTag: string
  readonly openvinoTag: string
  /** Both without a trailing "/". */
  readonly releaseUrl: string
  readonly cdnUrl: string
}

/** Below the download host. */
export const LLAMA_BUILDS_PATH = '/gen-ai/runtimes'

/** `downloadUrl` is the host of everything that Norvanta downloads when it is needed. */
export const readLlamaBuildSource = (
  environment: Partial<Record<string, string>>,
  downloadUrl: string,
): LlamaBuildSource => {
  const binaryTag = environment.LLAMA_BINARY_TAG || 'b11889'
  const address = (name: string, otherwise: string) => (environment[name] || otherwise).replace(/\/+$/, '')
  return {
    binaryTag,
    cudaTag: environment.LLAMA_CUDA_TAG || 'b9568',
    openvinoTag: environment.LLAMA_OPENVINO_TAG || binaryTag,
    releaseUrl: address('LLAMA_BINARY_BASE_URL', 'https://github.com/ggml-org/llama.cpp/releases/download'),
    cdnUrl: address('LLAMA_BINARY_CDN_BASE_URL', downloadUrl + LLAMA_BUILDS_PATH),
  }
}

/** The tag of the build that a flavour is to be. */
export const llamaFlavorTag = (id: LlamaFlavorId, source: LlamaBuildSource): string => {
  if (id === 'win-cuda-x64') return source.cudaTag
  return id === 'win-openvino-x64' ? source.openvinoTag : source.binaryTag
}

export const isDownloadFlavor = (id: LlamaFlavorId): boolean => LLAMA_FLAVORS[id].distribution === 'download'

/** Where the flavour's archive is. */
export const llamaDownloadUrl = (id: LlamaFlavorId, source: LlamaBuildSource): string => {
  const tag = llamaFlavorTag(id, source)
  const base = isDownloadFlavor(id) ? source.cdnUrl : source.releaseUrl
  return `${base}/${tag}/${LLAMA_FLAVORS[id].archive.replace('{tag}', tag)}`
}

/** The server keeps one conversation at a time, in this slot. */
export const LLAMA_SLOT = 0
/** Tokens that the slot holds, unless there is reason for more. */
export const LLAMA_SLOT_CONTEXT = 8192
export const LLAMA_SLOT_CONTEXT_MAX = 131_072
/** Computers with less memory run no workflows. */
export const MIN_WORKFLOW_RAM_MB = 7168
/** What the server leaves free on a graphics card. */
export const LLAMA_GPU_FIT_TARGET_MIB = 2048

const thinkingBudgets: Readonly<Record<string, number>> = { low: 512, medium: 1024, high: 2048, max: 4096 }
export const LLAMA_THINKING_BUDGET_TOKENS = 1024

/** How many tokens a model may think for at this level. */
export const resolveThinkingBudgetTokens = (level: string | null | undefined): number =>
  (level && Object.hasOwn(thinkingBudgets, level) && thinkingBudgets[level]) || LLAMA_THINKING_BUDGET_TOKENS
