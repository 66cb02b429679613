import { isEqual } from 'es-toolkit'
import { create } from 'zustand'
import { askForDevice, type PermissionState } from '#renderer/media-devices'
import { restAfterPhrase } from '#shared/commands'
import { publish } from '#shared/events'
import { initializeQueue, inOneLine } from '#shared/lib'
import { VOICE_MODEL_URL } from '#shared/session'
import { asNextUtterance, parseDictationLanguageCommand } from '#shared/speech'
import { type Microphone, openMicrophone } from './engine/listen.ts'
import { UtteranceSound } from './engine/utterance-sound.ts'
import { VoiceModel, type VoiceRecogniser } from './engine/voice-model.ts'
import type { HoldDictationValues } from './hold/hold-dictation-state.ts'
import { findMicrophones, preferredAmong } from './microphones.ts'

/** How Whisper stands, which writes down what is dictated better than the recogniser. */
interface WhisperValues {
  /** Until then everything works without it. */
  isWhisperReady: boolean
  /** Its files are on their way, or it starts. */
  isLoadingModel: boolean
  loadingModelItems: readonly WhisperLoadItem[]
  /** Of all files together, from 0 to 100. */
  loadingModelProgress: number
  /** It writes down what was said. */
  thinking: boolean
}

export interface WhisperLoadItem {
  readonly file: string
  /** From 0 to 100. */
  readonly progress: number
}

interface VoiceCommandsValues extends WhisperValues, HoldDictationValues {
  /** The microphone is open, and what is said is heard. */
  isListening: boolean
  /** A start is under way. */
  isTransitioning: boolean
  /** Only phrases that bring voice back do something. */
  isPaused: boolean
  /** What is said or written is typed. Only some phrases are commands even then. */
  isDictationMode: boolean
  /** The recogniser learns its language. */
  isLoading: boolean
  voiceModelUrl: string
  checkAudioPermissions: PermissionState
  audioInputDevices: readonly MediaDeviceInfo[]
  /** Null for the system's own choice. */
  preferredInputDevice: MediaDeviceInfo | null
  /** Everything that somebody may say as a command. */
  knownPhrases: readonly string[]
  /** Nothing but those is heard, which is faster. */
  isOptimistic: boolean
  /** Phrases that work while voice is paused. */
  voicePausedCustomControls: ReadonlySet<string>
  audioContext: AudioContext | null
  mediaStream: MediaStream | null
  /** Whisper is wanted on the device that the window works with. */
  isWhisperEnabled: boolean
  /** The words before a text that somebody dictates among their commands: "type hello". */
  profileDictationCommands: ReadonlySet<string>
  /** Sound takes so long through this computer that commands come late. */
  isLatencyHigh: boolean
  /** Why the last start failed. */
  errors: readonly string[]
  /** It failed for the recogniser's language, and not for the microphone. */
  isModelMissing: boolean
}

interface VoiceCommandsState extends VoiceCommandsValues {
  loadVoiceModel(url?: string): Promise<VoiceModel>
  startListening(modelUrl: string): Promise<void>
  stopListening(): Promise<void>
  /** Starts anew, so that other phrases, another microphone or another language take effect. */
  resetListening(): Promise<void>
  pauseListening(): void
  resumeListening(): void
  updateDictationMode(isOn: boolean): void
  checkAudioMediaPermissions(): Promise<void>
  updateDeviceList(): Promise<void>
  /** The microphone that would be opened now; null for the system's own choice. */
  resolvePreferredInputDeviceId(): Promise<string | null>
  /** Listens on another microphone from now on. */
  updatePreferredInputDevice(device: MediaDeviceInfo | null): Promise<void>
  setKnownPhrases(phrases: readonly string[], isOptimistic: boolean): void
  setVoicePausedCustomControls(phrases: ReadonlySet<string>): void
  setProfileDictationCommands(phrases: ReadonlySet<string>): void
  enableWhisper(isEnabled: boolean): void
  /** For whoever hears from Whisper. */
  followWhisper(news: Partial<WhisperValues>): void
  /** What is said while keys are held is for that dictation alone. */
  beginHoldDictation(sessionId: string): void
  endHoldDictation(sessionId: string): void
  setHoldDictationPhase(phase: HoldDictationValues['holdDictationPhase']): void
  setHoldDictationAudio(audio: HoldDictationValues['holdDictationAudio']): void
  setVoiceResultText(text: string): void
}

/** Voice is switched on, but no microphone can be heard. */
export const selectIsDeaf = ({
  errors,
  checkAudioPermissions,
}: Pick<VoiceCommandsValues, 'errors' | 'checkAudioPermissions'>): boolean =>
  errors.length > 0 || checkAudioPermissions === 'denied'

/** In seconds. */
const HIGH_LATENCY = 0.75

/** What the recogniser says for words that it doesn't know. */
export const UNKNOWN_WORD = '[unk]'
export const withoutUnknownWords = (text: string): string => inOneLine(text.replaceAll(UNKNOWN_WORD, ' '))

/** How this window takes what somebody says. */
export const useVoiceCommandsStore = create<VoiceCommandsState>()((set, get) => {
  const queue = initializeQueue()
  let model: VoiceModel | null = null
  let loading: { readonly url: string; readonly model: Promise<VoiceModel> } | null = null
  let microphone: Microphone | null = null
  let recogniser: VoiceRecogniser | null = null
  let heldSessionId: string | null = null
  /** While somebody wants to be listened to, whether that is possible at the moment or not. */
  let wantedModelUrl: string | null = null
  const sound = new UtteranceSound()
  /** Somebody is in the middle of a phrase. */
  let isSpeaking = false
  /** Other phrases count from the next one on. */
  let isChangeDue = false

  const worksWhilePaused = (text: string) =>
    [...get().voicePausedCustomControls].some((phrase) => phrase.trim().toLowerCase() === text.toLowerCase())

  /** "type hello", unless the whole of it is a command of its own. */
  const beginsWithDictationCommand = (text: string) => {
    const { profileDictationCommands, knownPhrases } = get()
    const said = text.toLowerCase()
    const begins = (command: string) => said === command || restAfterPhrase(said, command) !== null
    const commands = [...profileDictationCommands].map((command) => command.trim().toLowerCase())
    return commands.some(begins) && (commands.includes(said) || !knownPhrases.includes(said))
  }

  const route = (text: string, audio: Float32Array) => {
    const { isPaused, isDictationMode, isWhisperEnabled, isWhisperReady, profileDictationCommands } = get()
    if (!text) return
    if (worksWhilePaused(text)) {
      if (isDictationMode) publish('voiceCommandDictation', { text, commandOnly: true })
      else publish('voiceCommandFinal', { text })
      return
    }
    if (isPaused) return
    if (isWhisperEnabled && isWhisperReady && audio.length > 0) {
      const command = parseDictationLanguageCommand(text)
      if (command) return publish('dictationLanguageCommand', command)
      if (isDictationMode || beginsWithDictationCommand(text)) {
        publish('audioStream', { audio, text, typeCommands: profileDictationCommands })
        // Whisper's words are typed instead, but a command is one already.
        return publish('voiceCommandDictation', { text, commandOnly: true })
      }
    }
    if (isDictationMode) publish('voiceCommandDictation', { text: asNextUtterance(text), commandOnly: false })
    else publish('voiceCommandFinal', { text })
  }

  const followLatency = () => {
    const isLatencyHigh = (get().audioContext?.outputLatency ?? 0) > HIGH_LATENCY
    if (isLatencyHigh !== get().isLatencyHigh) set({ isLatencyHigh })
  }

  /**
   * Gives the open microphone a recogniser for the phrases that count now. While voice is paused it knows
   * nothing but commands, so that those which bring voice back are told from whatever else is said in the room.
   */
  const changeRecogniser = () => {
    recogniser?.remove()
    recogniser = null
    isSpeaking = false
    isChangeDue = false
    sound.take()
    publish('voiceUtteranceEnded')
    if (!model || heldSessionId) return
    if (model.hasFailed) return loseRecogniser()
    const { isPaused, isOptimistic, knownPhrases } = get()
    const phrases = isPaused || isOptimistic ? knownPhrases : []
    recogniser = model.createRecogniser(phrases, {
      onResult(heard) {
        isSpeaking = false
        route(withoutUnknownWords(heard), sound.take())
        publish('voiceUtteranceEnded')
        if (isChangeDue) changeRecogniser()
      },
      onPartial(heard) {
        const text = withoutUnknownWords(heard)
        if (!text) return
        isSpeaking = true
        sound.noteWords()
        followLatency()
        if (!get().isPaused || worksWhilePaused(text)) publish('voiceCommandPartial', { text })
      },
      onFailure: loseRecogniser,
    })
  }

  const stop = () => {
    microphone?.close()
    recogniser?.remove()
    microphone = null
    recogniser = null
    set({ isListening: false, audioContext: null, mediaStream: null, isLatencyHigh: false })
    publish('voiceUtteranceEnded')
  }

  /** People would speak to a microphone behind which nobody listens. The next start loads the language anew. */
  const loseRecogniser = () => {
    stop()
    set({ errors: ['The voice recogniser has failed'] })
  }

  const start = async (modelUrl: string) => {
    set({ isTransitioning: true })
    try {
      if (get().checkAudioPermissions !== 'approved') await get().checkAudioMediaPermissions()
      stop()
      await get().loadVoiceModel(modelUrl)
      set({ isModelMissing: false })
      await get().updateDeviceList()
      microphone = await openMicrophone({
        deviceId: get().preferredInputDevice?.deviceId ?? null,
        onSound(samples, sampleRate) {
          if (!recogniser) return
          sound.add(samples)
          recogniser.accept(samples, sampleRate)
        },
        onLost: () => void get().resetListening(),
      })
      changeRecogniser()
      const { audioContext, mediaStream } = microphone
      set({ audioContext, mediaStream, isListening: true, errors: [] })
      if (get().isWhisperEnabled) publish('whisperInitialize')
    } catch (error) {
      stop()
      set({ errors: [`Error starting voice recognition: ${error}`] })
      console.error('Voice recognition could not start:', error)
    } finally {
      set({ isTransitioning: false })
    }
  }

  const load = async (url: string): Promise<VoiceModel> => {
    set({ isLoading: true })
    try {
      const loaded = await VoiceModel.load(url)
      model?.retire()
      model = loaded
      set({ voiceModelUrl: url })
      return loaded
    } catch (error) {
      set({ isModelMissing: true })
      throw error
    } finally {
      if (loading?.url === url) loading = null
      set({ isLoading: loading !== null })
    }
  }

  return {
    isListening: false,
    isTransitioning: false,
    isPaused: false,
    isDictationMode: false,
    isLoading: false,
    voiceModelUrl: '',
    checkAudioPermissions: 'loading',
    audioInputDevices: [],
    preferredInputDevice: null,
    knownPhrases: [],
    isOptimistic: false,
    voicePausedCustomControls: new Set(),
    audioContext: null,
    mediaStream: null,
    isWhisperEnabled: false,
    isWhisperReady: false,
    isLoadingModel: false,
    loadingModelItems: [],
    loadingModelProgress: 0,
    thinking: false,
    profileDictationCommands: new Set(),
    isLatencyHigh: false,
    errors: [],
    isModelMissing: false,
    holdDictationPhase: 'idle',
    holdDictationAudio: null,
    voiceResultText: '',

    loadVoiceModel(url = localStorage.getItem(VOICE_MODEL_URL) ?? '') {
      if (model && !model.hasFailed && url === get().voiceModelUrl) return Promise.resolve(model)
      if (loading?.url !== url) loading = { url, model: load(url) }
      return loading.model
    },

    startListening: (modelUrl) =>
      queue.run(() => {
        wantedModelUrl = modelUrl
        return start(modelUrl)
      }),
    stopListening: () =>
      queue.run(async () => {
        wantedModelUrl = null
        stop()
        set({ errors: [] })
      }),
    resetListening: () =>
      queue.run(async () => {
        // It may have been switched off since.
        if (wantedModelUrl !== null) await start(wantedModelUrl)
      }),

    pauseListening() {
      set({ isPaused: true })
      if (get().isWhisperEnabled) publish('whisperStop')
      if (microphone) changeRecogniser()
    },
    resumeListening() {
      if (get().isPaused && get().isWhisperEnabled) publish('whisperStart')
      set({ isPaused: false })
      if (microphone) changeRecogniser()
    },
    updateDictationMode: (isDictationMode) => set({ isDictationMode }),

    async checkAudioMediaPermissions() {
      set({ checkAudioPermissions: await askForDevice('microphone') })
    },
    async updateDeviceList() {
      const audioInputDevices = await findMicrophones()
      const preferredInputDevice = preferredAmong(audioInputDevices)
      set({ audioInputDevices, preferredInputDevice })
    },
    async resolvePreferredInputDeviceId() {
      await get().updateDeviceList()
      return get().preferredInputDevice?.deviceId ?? null
    },
    async updatePreferredInputDevice(preferredInputDevice) {
      set({ preferredInputDevice })
      await get().resetListening()
    },
    setKnownPhrases(knownPhrases, isOptimistic) {
      const before = get()
      const isSame = isEqual(knownPhrases, before.knownPhrases)
      set({ knownPhrases, isOptimistic })
      if (!microphone) return
      // A new recogniser begins in the middle of what is being said, so there is one only where it matters.
      if (!before.isPaused && isOptimistic !== before.isOptimistic) return changeRecogniser()
      if (isSame || !(before.isPaused || isOptimistic)) return
      // A command that brings another program to the front changes the phrases while people say the next one.
      if (isSpeaking) isChangeDue = true
      else changeRecogniser()
    },
    setVoicePausedCustomControls: (voicePausedCustomControls) => set({ voicePausedCustomControls }),
    setProfileDictationCommands: (profileDictationCommands) => set({ profileDictationCommands }),

    enableWhisper(isWhisperEnabled) {
      if (isWhisperEnabled === get().isWhisperEnabled) return
      set({ isWhisperEnabled })
      if (!isWhisperEnabled) publish('whisperTerminate')
      else if (microphone) publish('whisperInitialize')
    },
    followWhisper: (news) => set(news),

    beginHoldDictation(sessionId) {
      heldSessionId = sessionId
      set({ holdDictationPhase: 'listening' })
      changeRecogniser()
    },
    endHoldDictation(sessionId) {
      // The next dictation may have begun.
      if (heldSessionId !== sessionId) return
      heldSessionId = null
      if (microphone) changeRecogniser()
    },
    setHoldDictationPhase: (holdDictationPhase) => set({ holdDictationPhase }),
    setHoldDictationAudio: (holdDictationAudio) => set({ holdDictationAudio }),
    setVoiceResultText: (voiceResultText) => set({ voiceResultText }),
  }
})
