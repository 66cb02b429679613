import {
  EnableAiWorkflows,
  EnableClickByName,
  EnableTextGeneration,
  type FeatureSwitch,
} from '#shared/features'
import type { TextTaskType } from '#shared/text-tasks'

/** Built-in controls whose outcome is reported back to the device that asked for them. */
export const RemoteDeviceControlIds = { NorvantaOpenApp: 'norvanta-open-app' } as const

/** Built-in controls that run functions of this application. */
export const LocalDeviceControlIds = {
  NorvantaCloseApp: 'norvanta-close-app',
  NorvantaMinimizeApp: 'norvanta-minimize-focused-app',
  NorvantaMaximizeApp: 'norvanta-maximize-focused-app',
  NorvantaCloseFocusedApp: 'norvanta-close-focused-app',
  NorvantaGenerateText: 'norvanta-generate-text',
  NorvantaStopGenerateText: 'norvanta-stop-generate-text',
  NorvantaRewriteText: 'norvanta-rewrite-text',
  NorvantaSummarizeText: 'norvanta-summarize-text',
  NorvantaTranslateText: 'norvanta-translate-text',
  NorvantaOpenPanel: 'norvanta-open-panel',
  NorvantaClosePanel: 'norvanta-close-panel',
  NorvantaClickByName: 'norvanta-click-by-name',
  NorvantaChangeProfile: 'norvanta-change-profile',
  NorvantaPauseCamera: 'norvanta-pause-camera',
  NorvantaResumeCamera: 'norvanta-resume-camera',
  NorvantaUpdateCameraBaseline: 'norvanta-update-camera-baseline',
  NorvantaSwitchCamera: 'norvanta-switch-camera',
  NorvantaPauseVoiceControls: 'norvanta-pause-voice-controls',
  NorvantaResumeVoiceControls: 'norvanta-resume-voice-controls',
  NorvantaStartDictation: 'norvanta-start-dictation',
  NorvantaStopDictation: 'norvanta-stop-dictation',
  NorvantaStartOptimisticMode: 'norvanta-start-optimistic-mode',
  NorvantaStopOptimisticMode: 'norvanta-stop-optimistic-mode',
  NorvantaAutomate: 'norvanta-automate',
  NorvantaPasteBackgroundEntry: 'norvanta-paste-background-entry',
} as const

const local = LocalDeviceControlIds

/** By which control people ask for each kind of text, with the words that follow its phrase. */
export const textControls = {
  generate: local.NorvantaGenerateText,
  rewrite: local.NorvantaRewriteText,
  summarize: local.NorvantaSummarizeText,
  translate: local.NorvantaTranslateText,
} as const satisfies Readonly<Record<TextTaskType, string>>

const switches: ReadonlyMap<string, FeatureSwitch> = new Map([
  ...Object.values(textControls).map((id) => [id, EnableTextGeneration] as const),
  [local.NorvantaStopGenerateText, EnableTextGeneration],
  [local.NorvantaClickByName, EnableClickByName],
  [local.NorvantaAutomate, EnableAiWorkflows],
])

/** The feature that must be on for a built-in control. */
export const getDeviceControlFeatureFlag = (controlId: string): FeatureSwitch | undefined =>
  switches.get(controlId)
