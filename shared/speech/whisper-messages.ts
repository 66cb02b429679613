import type { WhisperFlavor, WhisperFlavorId, WhisperModelId } from './whisper.ts'

/** Whether Whisper writes down what is said. */
export type WhisperStatus = 'terminated' | 'initializing' | 'ready' | 'error'

/** How loading goes. People see one bar for all files. */
export interface WhisperLoadUpdate {
  readonly status: 'download' | 'progress' | 'done' | 'ready' | 'error'
  readonly file?: string
  /** From 0 to 100. */
  readonly progress?: number
}

/** One utterance, as the panel heard it. */
export interface WhisperUtterance {
  /** Mono samples at 16 kHz. */
  readonly audio: Float32Array
  /** Its text is typed on this computer, not on another device. */
  readonly typeOutput: boolean
  /** The words that begin a dictated phrase in this profile. */
  readonly typeCommands: readonly string[]
  readonly isDictationMode: boolean
  /** What the recogniser heard: better than nothing when Whisper fails. */
  readonly heard: string
  /** Another program follows it, and its text goes nowhere else. */
  readonly isCaptureOnly?: boolean | undefined
  /** To which device it was said. */
  readonly deviceId?: string | undefined
}

/** What becomes of an utterance. The last two end it; each ends once, in the order in which they were said. */
export type WhisperTranscription =
  | { readonly status: 'start' }
  | {
      readonly status: 'complete'
      readonly text: string
      readonly isCaptureOnly?: WhisperUtterance['isCaptureOnly']
      readonly deviceId?: WhisperUtterance['deviceId']
    }
  /** Whisper couldn't write it down. */
  | {
      readonly status: 'error'
      readonly message: string
      readonly heard: string
      readonly deviceId?: WhisperUtterance['deviceId']
    }

/** The server that runs. */
export interface WhisperBackendInfo {
  readonly flavorId: WhisperFlavorId | null
  readonly accelerator: WhisperFlavor['accelerator'] | 'unknown'
  readonly cpuFallback: boolean
  readonly modelId: WhisperModelId
}

/** The models that this computer can run, with the one that it gets unless somebody chooses. */
export interface DictationModelChoices {
  readonly defaultModelId: WhisperModelId
  readonly models: readonly {
    readonly id: WhisperModelId
    readonly sizeMb: number
    readonly downloaded: boolean
  }[]
}

/** How the download of a chosen model goes. The last three end it. */
export interface DictationModelDownloadEvent {
  readonly modelId: WhisperModelId
  readonly status: 'download' | 'progress' | 'extracting' | 'ready' | 'cancelled' | 'error'
  /** From 0 to 100. */
  readonly progress?: number
  readonly message?: string
}
