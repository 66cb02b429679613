import { APP_SETTINGS } from '#shared/settings'
import { useVoiceCommandsStore } from './voice-commands-store.ts'

/** Which microphones there are, and which of them is to be heard. */
const choices = () => {
  const { audioInputDevices, preferredInputDevice } = useVoiceCommandsStore.getState()
  const names = audioInputDevices.map(({ deviceId, label }) => `${deviceId} ${label}`)
  return [preferredInputDevice?.deviceId, ...names].join('\n')
}

/**
 * Listens on the right microphone when others are plugged in or pulled out, and when somebody chooses another
 * in the settings; the result ends it.
 */
export const followMicrophones = (): (() => void) => {
  const follow = async () => {
    const before = choices()
    const { updateDeviceList, resetListening } = useVoiceCommandsStore.getState()
    await updateDeviceList()
    // The news may be about something else, and starting anew costs what is being said.
    if (choices() !== before) await resetListening()
  }
  const changed = () => void follow()
  navigator.mediaDevices?.addEventListener('devicechange', changed)
  const stored = ({ key }: StorageEvent) => {
    if (key === APP_SETTINGS) changed()
  }
  window.addEventListener('storage', stored)
  return () => {
    navigator.mediaDevices?.removeEventListener('devicechange', changed)
    window.removeEventListener('storage', stored)
  }
}
