import type {
  DictationCapabilities,
  DictationLanguageCommand,
  DictationLanguageResult,
  DictationModelChoices,
  DictationModelDownloadEvent,
  HoldDictationForm,
  HoldDictationProgress,
  HoldDictationSegment,
  HoldDictationStart,
  HoldDictationStatus,
  WhisperLoadUpdate,
  WhisperModelId,
  WhisperStatus,
  WhisperTranscription,
  WhisperUtterance,
} from '#shared/speech'

interface SpeechRequests {
  /** Answers once all that was dictated by now is typed, however long that takes to write down. */
  'dictation-typed': () => void
  'hold-dictation-status': () => HoldDictationStatus
  'whisper-status': () => WhisperStatus
  'whisper-change-language': (command: DictationLanguageCommand) => DictationLanguageResult
  'whisper-models': () => DictationModelChoices
}

/** What ends in a typed text counts only when it comes from the panel. */
interface SpeechMessagesToMain {
  /** Sound or text of the dictation that goes on; pieces of any other are dropped. */
  'hold-dictation-segment': (sessionId: string, segment: HoldDictationSegment) => void
  /**
   * The keys were let go, and the panel still makes a text of the sound; it may have to load the language
   * first. It says so every second until the final piece, so that nobody gives up waiting.
   */
  'hold-dictation-underway': (sessionId: string) => void
  /** The panel can't dictate now; nothing of this dictation will come. */
  'hold-dictation-unavailable': (sessionId: string) => void
  'hold-dictation-capabilities': (capabilities: DictationCapabilities) => void
  /** Gets Whisper ready; it doesn't listen yet. */
  'whisper-load': () => void
  'whisper-listen': () => void
  'whisper-utterance': (utterance: WhisperUtterance) => void
  /** Interrupted, it also stops typing what it wrote last. */
  'whisper-stop': (isInterrupted: boolean) => void
  /** Nobody dictates any more. */
  'whisper-end': () => void
  /** The model that the person chose in the settings. */
  'whisper-download-model': () => void
  'whisper-cancel-download': (modelId: WhisperModelId) => void
}

interface SpeechMessagesToWindows {
  'hold-dictation-status-changed': (status: HoldDictationStatus) => void
}

interface SpeechMessagesToPanel {
  /** The keys are held: the microphone opens, so that no word is lost should it become a dictation. */
  'hold-dictation-arm': (form: HoldDictationForm) => void
  'hold-dictation-disarm': () => void
  'hold-dictation-start': (start: HoldDictationStart) => void
  'hold-dictation-stop': (sessionId: string) => void
  'hold-dictation-progress': (progress: HoldDictationProgress) => void
  'whisper-load-update': (update: WhisperLoadUpdate) => void
  'whisper-transcription': (transcription: WhisperTranscription) => void
}

interface SpeechMessagesToMainWindow {
  'whisper-model-download': (event: DictationModelDownloadEvent) => void
}

export interface SpeechChannels {
  requests: SpeechRequests
  toMain: SpeechMessagesToMain
  toWindows: SpeechMessagesToWindows
  toMainWindow: SpeechMessagesToMainWindow
  toPanel: SpeechMessagesToPanel
}
