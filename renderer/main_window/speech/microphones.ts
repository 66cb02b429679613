import { findChosenDevice, findDevices } from '#renderer/media-devices'
import { readCopy } from '#renderer/session'
import { APP_SETTINGS, type LocalAppSettings } from '#shared/settings'

export const findMicrophones = (): Promise<MediaDeviceInfo[]> => findDevices('microphone')

/** The microphone that the person chose, if it is there; null for the system's own choice. */
export const preferredMicrophone = (microphones: readonly MediaDeviceInfo[]): MediaDeviceInfo | null => {
  const settings = readCopy(APP_SETTINGS) as Partial<LocalAppSettings> | null | undefined
  const { preferredAudioInputDeviceId: deviceId, preferredAudioInputDeviceLabel: label } = settings ?? {}
  return (deviceId && findChosenDevice(microphones, { deviceId, label })) || null
}
