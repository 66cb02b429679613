/** What other programs want of the person's voice now. */
export interface SpeechMode {
  /** The panel tells what it hears. */
  readonly isFollowed: boolean
  /** Nothing that is said is typed, or acts. */
  readonly captureOnly: boolean
}

/** How the panel listens. */
export interface PanelSpeechState {
  /** The microphone is open, also while voice control is paused. */
  readonly isOn: boolean
  readonly listening: boolean
  readonly dictationMode: boolean
  readonly paused: boolean
  readonly whisperEnabled: boolean
  /** Null for the system's own choice. */
  readonly selectedInputDeviceId: string | null
}

/** Words of the person: "partial" while they speak, "dictation" when they are no command. */
export interface HeardSpeech {
  readonly type: 'partial' | 'final' | 'dictation'
  readonly source: 'voice' | 'whisper'
  readonly text: string
}

/** A microphone, as other programs see it. */
export interface AutomateAudioInput {
  readonly deviceId: string
  readonly label: string
  readonly groupId: string
  readonly isDefault: boolean
  readonly selected: boolean
}

export interface AudioInputsRequest {
  readonly requestId: string
  /** The microphone to listen on from now on, null for the system's own choice. Without it they are only listed. */
  readonly deviceId?: string | null
}

export interface AudioInputsAnswer {
  readonly requestId: string
  readonly selectedDeviceId: string | null
  readonly devices: readonly AutomateAudioInput[]
  /** The wanted one isn't there. */
  readonly error?: 'not_found'
}
