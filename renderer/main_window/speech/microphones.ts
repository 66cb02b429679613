import { findDevices } from '#renderer/media-devices'
import { readCopy } from '#renderer/session'
import { APP_SETTINGS, type LocalAppSettings } from '#shared/settings'

export const findMicrophones = (): Promise<MediaDeviceInfo[]> => findDevices('microphone')

/** The microphone that the person chose; null for the system's own choice. Its id may change, its name stays. */
export const preferredAmong = (microphones: readonly MediaDeviceInfo[]): MediaDeviceInfo | null => {
  const settings = readCopy(APP_SETTINGS) as Partial<LocalAppSettings> | null | undefined
  const { preferredAudioInputDeviceId: id, preferredAudioInputDeviceLabel: label } = settings ?? {}
  if (!id) return null
  return (
    microphones.find(({ deviceId }) => deviceId === id) ??
    microphones.find((microphone) => label && microphone.label === label) ??
    null
  )
}
