import { isEqual } from 'es-toolkit'
import { useCameraControlsStore } from '#renderer/camera'
import { useCurrentDeviceStore } from '#renderer/controls'
import { pressedBy } from '#renderer/controls/commands'
import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { selectAudioInputDevice, useVoiceCommandsStore } from '#renderer/speech'
import type { UserDevice } from '#shared/devices'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import type { VoiceLocale } from '#shared/localization'
import { changeDevice } from '../device/index.ts'
import { isFaceAlone, LATE_NEWS_MS, tell } from './face-alone.ts'

/** By then another camera has opened, and has seen whoever sits before it. */
const UNSEEN_MS = 10_000
/** Whoever tries how they are seen has pressed something by then. */
const UNPRESSED_MS = 30_000
/** Nobody who goes on by voice says nothing for so long. */
const UNHEARD_MS = 20_000
/** Whoever speaks the language that they have chosen is understood by then. */
const MISSED_SENTENCES = 3
/** By then a sentence has had its effect, even if it had to be heard again. */
const EFFECT_MS = 3000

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

/**
 * The same for how much a face has to move: one that is no longer seen to smile couldn't take that back. What was
 * changed without a press in between may only count together.
 */
export const trySensitivities = (): (() => void) => {
  let proven: UserDevice['expressionSettings'] = null
  let waiting: ReturnType<typeof setTimeout> | undefined
  const judge = () => {
    const { device } = useCurrentDeviceStore.getState()
    const { isAutoStart } = device?.expressionSettings ?? {}
    if (device && proven && isAutoStart !== undefined && pressedBy(UNPRESSED_MS) !== 'face') {
      changeDevice({ deviceId: device.id, update: { expressionSettings: { ...proven, isAutoStart } } })
      tell('sensitivity')
    }
    proven = null
  }
  const stop = useCurrentDeviceStore.subscribe(({ device }, { device: before }) => {
    const [now, last] = [device?.expressionSettings, before?.expressionSettings]
    if (!now || !last || device?.id !== before?.id || last.mouseMoveMode === 'Off') return
    if (isEqual({ ...now, isAutoStart: last.isAutoStart }, last) || !isFaceAlone(LATE_NEWS_MS)) return
    proven ??= last
    clearTimeout(waiting)
    waiting = setTimeout(judge, UNPRESSED_MS)
  })
  return together(stop, () => clearTimeout(waiting))
}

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

/**
 * The same for a voice that has chosen a language which it doesn't speak: no command is understood any more, not even
 * the one for the settings.
 */
export const tryLanguages = (): (() => void) => {
  let last: VoiceLocale | null = null
  let missed = 0
  const goBack = () => {
    if (!last || missed < MISSED_SENTENCES) return
    sendFromRenderer('panel-spoken-language', last)
    last = null
    tell('language')
  }
  return together(
    useCurrentUserStore.subscribe(({ userLocalePreferences: now }, { userLocalePreferences: before }) => {
      if (!now || !before || now.defaultVoiceLocale === before.defaultVoiceLocale) return
      last = pressedBy(LATE_NEWS_MS) === 'voice' ? before.defaultVoiceLocale : null
      missed = 0
    }),
    subscribe('voiceCommandHandled', () => {
      last = null
    }),
    subscribe('voiceHeard', ({ type }) => {
      if (!last || type !== 'final') return
      missed++
      if (missed === MISSED_SENTENCES) setTimeout(goBack, EFFECT_MS)
    }),
  )
}
