import { selectShownDevice, useDeviceStore } from '#renderer/controls'
import { useCurrentUserStore } from '#renderer/session'
import { useDeviceSettingsStore, useLocalSettingsStore } from '#renderer/settings'
import { EnableCameraControls, EnableMetrics } from '#shared/features'

/** With a group it is asked whether the whole group goes, else whether one setting can't be used. */
type GuardLevel = 'subSection' | undefined

const local = () => useLocalSettingsStore.getState().draft
const device = () => useDeviceSettingsStore.getState().draft
const mouseMode = () => device()?.expressionSettings?.mouseMoveMode || 'Off'

const lacksFeature = (name: string): boolean =>
  !useCurrentUserStore.getState().currentUser?.userPreferences?.featureFlags?.includes(name)

const runsNoWorkflows = (): boolean => {
  const devices = useDeviceStore.getState()
  const shown =
    devices.getLocalDevice(useDeviceSettingsStore.getState().selectedDeviceId) ?? selectShownDevice(devices)
  return !shown?.device.deviceType?.supportsAIWorkflows
}

const guards = {
  commandOverlayType: () => local().commandOverlayType !== 'overlay',
  // The group stays, or nobody could turn it on again.
  disableTextGeneration: (level) =>
    level !== 'subSection' && device()?.genAISettings?.disableTextGeneration === true,
  holdToDictateDisabled: () => local().holdToDictate?.enabled === false,
  mouseMoveMode: () => mouseMode() === 'Off',
  mouseSpeedBoostOrDynamic: () => ['Off', 'SteadyGlide'].includes(mouseMode()),
  mouseSpeedBoost: () => mouseMode() !== 'SpeedBoost',
  mouseDynamicGlide: () => mouseMode() !== 'DynamicGlide',
  enableCameraControls: () => lacksFeature(EnableCameraControls),
  enableMetrics: () => lacksFeature(EnableMetrics),
  disableAiWorkflows: runsNoWorkflows,
  aiWorkspaceFolderNotSet: () => !local().aiWorkspaceFolder,
} satisfies Record<string, (level: GuardLevel) => boolean>

export type SettingsGuardFlag = keyof typeof guards

/**
 * Whether something else that was chosen leaves a setting, or a whole group, without effect. What is being
 * changed counts at once.
 */
export const isSettingsGuardActive = (flag?: SettingsGuardFlag, level?: GuardLevel): boolean =>
  flag !== undefined && guards[flag](level)
