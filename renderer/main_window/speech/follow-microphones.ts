import { useVoiceCommandsStore } from './voice-commands-store.ts'

const names = () =>
  useVoiceCommandsStore
    .getState()
    .audioInputDevices.map(({ deviceId, label }) => `${deviceId} ${label}`)
    .join('\n')

/** Listens on the right microphone when others are plugged in or pulled out; the result ends it. */
export const followMicrophones = (): (() => void) => {
  const follow = async () => {
    const before = names()
    const { updateDeviceList, resetListening } = useVoiceCommandsStore.getState()
    await updateDeviceList()
    // The news may be about a loudspeaker, and starting anew costs what is being said.
    if (names() !== before) await resetListening()
  }
  const changed = () => void follow()
  navigator.mediaDevices?.addEventListener('devicechange', changed)
  return () => navigator.mediaDevices?.removeEventListener('devicechange', changed)
}
