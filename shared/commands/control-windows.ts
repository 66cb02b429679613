import { LocalDeviceControlIds, RemoteDeviceControlIds, textControls } from './built-in-controls.ts'

/** Controls that act in the person's program. Only their result tells whether anything was there for them to do. */
export const programControls: readonly string[] = [
  RemoteDeviceControlIds.NorvantaOpenApp,
  LocalDeviceControlIds.NorvantaCloseApp,
  LocalDeviceControlIds.NorvantaMinimizeApp,
  LocalDeviceControlIds.NorvantaMaximizeApp,
  LocalDeviceControlIds.NorvantaCloseFocusedApp,
  LocalDeviceControlIds.NorvantaClickByName,
]

/** Controls that the panel carries out with the words that were said after their phrase; without any it does nothing. */
export const panelValueControls = [
  LocalDeviceControlIds.NorvantaClickByName,
  ...Object.values(textControls),
] as const

/** The same for the main window. */
export const mainWindowValueControls = [LocalDeviceControlIds.NorvantaChangeProfile] as const

/** Controls that the panel carries out without a report: people see what they do. */
export const quietPanelControls = ['norvanta-stop-generate-text', 'norvanta-paste-background-entry'] as const

/** Controls that the panel carries out, and that the command feed reports when they are heard. */
export const panelControls = [
  'norvanta-open-panel',
  'norvanta-close-panel',
  'norvanta-pause-voice-controls',
  'norvanta-resume-voice-controls',
  'norvanta-start-dictation',
  'norvanta-stop-dictation',
  'norvanta-pause-camera',
  'norvanta-resume-camera',
  'norvanta-update-camera-baseline',
  'norvanta-switch-camera',
] as const

/** Controls that the main window carries out. */
export const mainWindowControls = ['norvanta-start-optimistic-mode', 'norvanta-stop-optimistic-mode'] as const
