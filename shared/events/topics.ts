import type { AccessibilityApp, AccessibilityElement } from '#shared/accessibility'
import type { LocalePreferences } from '#shared/localization'

export type Handler<Payload> = (payload: Payload) => void
/** One subscription; the same handler may have several. */
export interface Registration<Payload> {
  readonly handler: Handler<Payload>
}

const topic = <Payload = undefined>(): Registration<Payload>[] => []

interface Message {
  message: string
}
interface TourStep {
  initiator: string
  tourKey: string
  stepIndex: number
}

/** Every topic of the bus with what it carries, and its subscribers in their order. */
export const registry = {
  // Used in the main process
  commandOutputResult: topic<{ success: boolean }>(),
  accessibilityAppChange: topic<{
    currentApp: AccessibilityApp | null
    previousApp: AccessibilityApp | null
  }>(),
  accessibilityViewChange: topic<{ element: AccessibilityApp }>(),
  accessibilityFocusChange: topic<{ focusedElement: AccessibilityElement }>(),
  accessibilityMethodRequest: topic<{ method: string; args: Record<string, unknown>; callbackId: string }>(),
  accessibilityMethodResponse: topic<{ callbackId: string; success: boolean; result: unknown }>(),
  accessibilityAnchorChange: topic<{ trackId: string }>(),
  stopAnchorTracking: topic<{ trackId: string }>(),
  blurPanelNoReset: topic<{ appName: string }>(),

  // Used in the windows
  analyticsTrackEvent: topic<{ eventName: string; data: Record<string, unknown> }>(),
  alertSuccess: topic<Message>(),
  alertError: topic<Message>(),
  alertWarning: topic<Message>(),
  /** Mono samples at 16 kHz. */
  audioStream: topic<{ audio: Float32Array; typeCommands: unknown }>(),
  hotkeyCommand: topic<{ command: string }>(),
  stopListening: topic<{ deviceId: string }>(),
  userProfileAdded: topic<{ profile: unknown }>(),
  userProfileUpdated: topic<{ profile: unknown }>(),
  userProfileDeleted: topic<{ profileId: string }>(),
  profileDeleted: topic<{ profile: unknown }>(),
  /** `isVoice` is false for a text that was typed in the panel. */
  voiceCommandFinal: topic<{ text: string; isVoice?: boolean }>(),
  voiceCommandPartial: topic<{ text: string }>(),
  voiceCommandDictation: topic<{ text: string; commandOnly?: boolean }>(),
  voiceCommandHandled: topic<{ text: string }>(),
  cameraCommandHandled: topic(),
  nowPlaying: topic<{ videoId: string }>(),
  userLocalePreferencesUpdated: topic<{ localePreferences: LocalePreferences }>(),
  userFeatureFlagsUpdated: topic<{ featureFlags: string[] }>(),
  userUpdated: topic<{ user: unknown }>(),
  whisperInitialize: topic(),
  whisperStart: topic(),
  whisperStop: topic(),
  whisperTerminate: topic(),
  currentDeviceUpdated: topic<{ profile: unknown }>(),
  requestPanelFavorites: topic<{ requestId: string }>(),
  panelFavoritesResponse: topic<{
    requestId: string
    profileId: string | null
    favorites: Record<string, unknown>
    dirty: boolean
  }>(),
  remoteDeviceCommand: topic<{ command: string }>(),
  navigateTo: topic<{ path: string; params?: Record<string, unknown> }>(),
  tourStarted: topic<TourStep>(),
  tourStepChanged: topic<TourStep>(),
  tourEnded: topic<TourStep & { skipped: boolean }>(),
  tourPaused: topic<boolean>(),
  tourFocusSource: topic(),
  'force-reconnect': topic(),
  'default-profiles-updated': topic<unknown[]>(),
  'update-voice-dictation-controls': topic<Set<string>>(),
  'device-added': topic<{ device: { id: string } }>(),
  voiceCommandPaused: topic<unknown>(),
  voiceStopped: topic<unknown>(),
  favoritesNeedSave: topic<unknown>(),
  'remove-device': topic<unknown>(),
}

export type Topic = keyof typeof registry
type Payloads = {
  [Name in Topic]: (typeof registry)[Name] extends Registration<infer Payload>[] ? Payload : never
}
export type TopicPayload<Name extends Topic> = Payloads[Name]
