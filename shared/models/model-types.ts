import { LLAMA_SLOT_CONTEXT } from './llama.ts'

/** The most that a text task writes, in tokens. */
export const MAX_NEW_TOKENS = LLAMA_SLOT_CONTEXT / 2
/** What a request may carry when nobody knows how much the model holds. */
export const ESTIMATED_INPUT_TOKEN_LIMIT = 4096
export const AVG_CHARS_PER_TOKEN = 4

export interface ModelTypeConfig {
  /** Relative to the folder of all models. */
  readonly modelPath: string
  readonly cacheSubDir: string
  /** An archive has the files at its top, not in a folder of the model's name. */
  readonly isFlatZip: boolean
  /** The model's own file: while it is there, the model is. */
  readonly validationFile: string
}

const DEFAULT_MODEL = 'gemma-4-E4B-it-Q4_K_M'

/** Models that Norvanta knows without a catalogue. */
export const MODEL_CONFIGS: Readonly<Record<string, ModelTypeConfig>> = {
  [DEFAULT_MODEL]: {
    modelPath: `./${DEFAULT_MODEL}`,
    cacheSubDir: DEFAULT_MODEL,
    isFlatZip: false,
    validationFile: `${DEFAULT_MODEL}.gguf`,
  },
}

/** @public The models that Norvanta brings the facts of. */
export const KNOWN_MODEL_TYPES: readonly string[] = Object.keys(MODEL_CONFIGS)
/** The first is the one that runs unless somebody chose another. */
export const LLAMA_TEXT_GEN_PRIORITY = [DEFAULT_MODEL] as const
export const KNOWN_MODEL_CACHE_SUBDIRS: readonly string[] = Object.values(MODEL_CONFIGS).map(
  ({ cacheSubDir }) => cacheSubDir,
)

/** A model as downloads and the server's start need it. */
export interface ModelDescriptor extends ModelTypeConfig {
  /** From the name of its file. */
  readonly id: string
  /** Empty for a model that no catalogue named. */
  readonly fileUrl: string
  /** What lets the model see pictures. */
  readonly projectorFileUrl?: string
  readonly estimatedKBContextCostPerToken?: number
}
