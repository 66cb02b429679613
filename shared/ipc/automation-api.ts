import type {
  AudioInputsAnswer,
  AudioInputsRequest,
  AutomateServerState,
  HeardSpeech,
  PanelSpeechState,
  SpeechMode,
} from '#shared/automation'

/** The server through which other programs ask the assistant. Changes fail with a reason for people. */
interface AutomationApiRequests {
  'automation-api-state': () => AutomateServerState
  'automation-api-set-enabled': (enabled: boolean) => AutomateServerState
  /** Programs that know only the old key are refused from now on. */
  'automation-api-regenerate-key': () => AutomateServerState
  /** For a panel that opens while a program already listens. */
  'automation-speech-mode': () => SpeechMode
}

/** They count only when they come from the panel, and are sent only while other programs want to hear it. */
interface AutomationApiMessagesToMain {
  'automation-speech-state': (state: PanelSpeechState) => void
  'automation-speech-heard': (heard: HeardSpeech) => void
  'automation-speech-taken-back': () => void
  'automation-audio-inputs-listed': (answer: AudioInputsAnswer) => void
}

interface AutomationApiMessagesToPanel {
  'automation-speech-mode-changed': (mode: SpeechMode) => void
  /** Closes the microphone that was only open for a program. */
  'automation-speech-off': () => void
  'automation-audio-inputs': (request: AudioInputsRequest) => void
}

export interface AutomationApiChannels {
  requests: AutomationApiRequests
  toMain: AutomationApiMessagesToMain
  toPanel: AutomationApiMessagesToPanel
}
