import { useCameraControlsStore } from '#renderer/camera'
import { pressedBy } from '#renderer/controls/commands'
import { selectAudioInputDevice, useVoiceCommandsStore } from '#renderer/speech'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { isFaceAlone, tell } from './face-alone.ts'

/** By then another camera has opened, and has seen whoever sits before it. */
const UNSEEN_MS = 10_000
/** Nobody who goes on by voice says nothing for so long. */
const UNHEARD_MS = 20_000

/** A face that has chosen a camera which doesn't see it gets the last one back; the result ends it. */
export const tryCameras = (): (() => void) =>
  useCameraControlsStore.subscribe(({ preferredCameraId: chosen }, { preferredCameraId: last }) => {
    if (chosen === last || !last || !isFaceAlone()) return
    setTimeout(() => {
      const { preferredCameraId, isFaceDetected, handleSelectCamera } = useCameraControlsStore.getState()
      if (preferredCameraId !== chosen || isFaceDetected) return
      handleSelectCamera(last)
      tell('camera')
    }, UNSEEN_MS)
  })

/** The same for a voice and its microphones. */
export const tryMicrophones = (): (() => void) => {
  let heard = 0
  return together(
    subscribe('voiceHeard', () => {
      heard++
    }),
    useVoiceCommandsStore.subscribe(({ preferredInputDevice: chosen }, { preferredInputDevice: last }) => {
      if (chosen?.deviceId === last?.deviceId || pressedBy() !== 'voice') return
      const before = heard
      setTimeout(() => {
        const { preferredInputDevice } = useVoiceCommandsStore.getState()
        if (preferredInputDevice?.deviceId !== chosen?.deviceId || heard > before) return
        void selectAudioInputDevice(last)
        tell('microphone')
      }, UNHEARD_MS)
    }),
  )
}
