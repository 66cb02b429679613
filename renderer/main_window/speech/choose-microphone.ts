import { readLocalAppSettings, saveLocalAppSettings } from '#renderer/settings'
import { useVoiceCommandsStore } from './voice-commands-store.ts'

/** Notes the microphone that somebody chose, null for the system's own choice. The panel follows it. */
export const persistAudioInputDevice = (device: MediaDeviceInfo | null): void => {
  const preferredAudioInputDeviceId = device?.deviceId || null
  const preferredAudioInputDeviceLabel = device?.label || null
  const stored = readLocalAppSettings()
  if (
    stored.preferredAudioInputDeviceId !== preferredAudioInputDeviceId ||
    stored.preferredAudioInputDeviceLabel !== preferredAudioInputDeviceLabel
  )
    saveLocalAppSettings({ preferredAudioInputDeviceId, preferredAudioInputDeviceLabel })
}

/** The same for the window that listens: it settles when the new microphone is heard. */
export const selectAudioInputDevice = async (device: MediaDeviceInfo | null): Promise<void> => {
  persistAudioInputDevice(device)
  await useVoiceCommandsStore.getState().updatePreferredInputDevice(device)
}
