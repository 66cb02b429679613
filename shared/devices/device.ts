import type { CustomControl, CustomControlOverride } from './controls.ts'
import type { UserDeviceProfile } from './profile.ts'
import type { ExpressionSettings, GenAISettings } from './settings.ts'
import type { CommandThrottleRules } from './throttle-rules.ts'

/** The operating system a device runs or a profile is made for; "generic" fits all. */
export type DevicePlatform = 'generic' | 'Windows' | 'MacOS'

/** The type of every computer that runs this application. */
export const TavicorDesktopVirtualDeviceTypeId = '3ae3d1ed-97b7-4572-a57a-00d4724270a0'

export interface DeviceType {
  id: string
  isPrivate?: boolean | null
  commandThrottleRules?: CommandThrottleRules | null
  supportsGenericControllerOutput?: boolean | null
  supportsXboxControllerOutput?: boolean | null
  supportsNintendoControllerOutput?: boolean | null
  supportsPlayStationControllerOutput?: boolean | null
  supportsAIWorkflows?: boolean | null
}

export interface Device {
  id: string
  name: string
  modifiedDate?: string
  deviceType?: DeviceType | null
}

/** What a desktop finds out about its own computer. */
export interface DeviceHardware {
  ramMb?: number | null
  vramMb?: number | null
  cpuType?: string | null
  cpuName?: string | null
  gpuType?: string | null
  npuType?: string | null
  systemManufacturer?: string | null
  systemModel?: string | null
  systemFamily?: string | null
  formFactor?: string | null
  osName?: string | null
  manufactureYear?: string | null
}

/**
 * A device of the account: this computer, another one, a game or an application that takes commands. The
 * cloud may know fields that stand nowhere here; devices are passed on and sent back whole.
 */
export interface UserDevice extends DeviceHardware {
  /** The key of the device everywhere. */
  id: string
  device: Device
  /** The user's own name for it. */
  nameOverride?: string | null
  isConnected?: boolean | null
  /** False leaves the device's controls out. */
  isVerified?: boolean | null
  /** A device with the same id and date is unchanged. */
  modifiedDate: string
  platform?: DevicePlatform | null
  /** The device's own profile. */
  currentProfile?: UserDeviceProfile | null
  /** The public profile that serves while there is no own one. */
  defaultProfileId?: string | null
  customControls?: CustomControl[] | null
  customDeviceTypeControlOverrides?: CustomControlOverride[] | null
  expressionSettings?: Partial<ExpressionSettings> | null
  genAISettings?: GenAISettings | null
  isNLUCommandsEnabled?: boolean | null
  isOptimisticVoiceModel?: boolean | null
  isEnhancedDictation?: boolean | null
  isAutoListen?: boolean | null
  isAutoProfileSwitchingEnabled?: boolean | null
  /** The device brings its firmware up to date by itself. */
  isAutoUpdateEnabled?: boolean | null
  /** What runs on this computer for another device; never sent to the cloud. */
  isMicrophoneRunning?: boolean | null
  isCameraRunning?: boolean | null
  isHotkeysRunning?: boolean | null
}

/** The fields that are to change. Null clears one. */
type Changes<Fields> = { [Name in keyof Fields]?: Fields[Name] | null }

/** What is to change of a device. Nobody sends it whole: others may have changed the rest. */
export interface DeviceChanges
  extends Changes<
    Omit<UserDevice, 'id' | 'device' | 'modifiedDate' | 'expressionSettings' | 'genAISettings'>
  > {
  expressionSettings?: Changes<ExpressionSettings> | null
  genAISettings?: Changes<GenAISettings> | null
}

/** Which profile a device uses: a public one by `defaultProfileId`, an own one by `customProfileId`. */
export interface DeviceProfileChoice {
  defaultProfileId?: string | null
  customProfileId?: string | null
}

/** With which a device connects to the real-time hub and takes commands. */
export interface DeviceToken {
  token: string
}

/** A type of device as it is offered for adding. */
export interface DeviceTypeListing {
  deviceTypeId: string
  title: string
  shortDescription: string
  iconUrl?: string | null
  darkModeIconUrl?: string | null
  /** Where the entry leads instead of to its own page. */
  externalLink?: string | null
  isPublic: boolean
  markdownDescription: string
}

/** The kind of a device in words: it chooses the texts that describe it. */
export const getDeviceTypeApplication = ({ device }: UserDevice): 'device' | 'game' | 'application' => {
  const type = device.deviceType
  if (!type) return 'application'
  if (type.id === TavicorDesktopVirtualDeviceTypeId) return 'device'
  const takesGamepad =
    type.supportsGenericControllerOutput ||
    type.supportsXboxControllerOutput ||
    type.supportsNintendoControllerOutput ||
    type.supportsPlayStationControllerOutput
  return takesGamepad ? 'game' : 'application'
}
