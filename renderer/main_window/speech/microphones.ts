import { readCopy } from '#renderer/session'
import { APP_SETTINGS, type LocalAppSettings } from '#shared/settings'

export type AudioPermission = 'loading' | 'approved' | 'denied'

/** Whether we may listen; the system asks the person where that is open. */
export const askForMicrophone = async (): Promise<AudioPermission> => {
  const { state } = await navigator.permissions.query({ name: 'microphone' as PermissionName })
  if (state !== 'prompt') return state === 'granted' ? 'approved' : 'denied'
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of stream.getTracks()) track.stop()
    return 'approved'
  } catch (error) {
    // Without a microphone there is nothing to allow yet.
    return error instanceof DOMException && error.name === 'NotAllowedError' ? 'denied' : 'approved'
  }
}

export const findMicrophones = async (): Promise<MediaDeviceInfo[]> => {
  const devices = await navigator.mediaDevices.enumerateDevices()
  // Without a permission there is one without a name, which nobody could choose.
  return devices.filter(({ kind, deviceId }) => kind === 'audioinput' && deviceId)
}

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
