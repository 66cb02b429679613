import { useCameraControlsStore } from '#renderer/camera'
import { useCurrentDeviceStore } from '#renderer/controls'
import { useVoiceCommandsStore } from '#renderer/speech'
import type { Awaited } from '#renderer/tour'
import { getCursorFocusApp } from '#shared/accessibility'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useDesktopPanelStore } from '../store/index.ts'
import { isKeyboardReturning } from '../voice/index.ts'
import { senses } from './senses.ts'

interface Deed {
  isDone(): boolean
  /** The person has done their part, and a device takes its time. */
  isUnderway?(): boolean
  /** For people who go on without having done it themselves. */
  bringAbout?(): void
}

const isDictating = () =>
  useDesktopPanelStore.getState().isVoiceRunning && useVoiceCommandsStore.getState().isDictationMode

/** Whoever presses something here with the mouse is in their program again at once, without having gone there. */
const isInOtherProgram = () => {
  const { currentApp, previousApp } = useCurrentDeviceStore.getState()
  return getCursorFocusApp(currentApp, isKeyboardReturning() ? previousApp : null) !== null
}

const deeds: Readonly<Record<Exclude<Awaited, 'dictated-text'>, Deed>> = {
  microphone: {
    isDone: senses.microphone.works,
    isUnderway: senses.microphone.isOn,
    bringAbout: () => useDesktopPanelStore.getState().startVoice(),
  },
  camera: { isDone: senses.camera.works, isUnderway: senses.camera.isOn },
  dictation: {
    isDone: isDictating,
    bringAbout: () => useVoiceCommandsStore.getState().updateDictationMode(true),
  },
  'end-of-dictation': {
    isDone: () => !isDictating(),
    bringAbout: () => useVoiceCommandsStore.getState().updateDictationMode(false),
  },
  'other-program': { isDone: isInOtherProgram },
}

export const bringAbout = (awaited: Awaited | undefined): void => {
  if (!awaited || awaited === 'dictated-text') return
  const { isDone, bringAbout: act } = deeds[awaited]
  if (!isDone()) act?.()
}

/** Tells whether it is done, now and after each change. What people say is new each time. */
export const watchDeed = (awaited: Awaited, tell: (isDone: boolean) => void): (() => void) => {
  if (awaited === 'dictated-text') {
    tell(false)
    return together(
      subscribe('audioStream', () => tell(true)),
      subscribe('voiceCommandDictation', ({ commandOnly }) => {
        if (!commandOnly) tell(true)
      }),
    )
  }
  const { isDone, isUnderway } = deeds[awaited]
  // A microphone that was on before may start anew by itself, which is no deed of the person's.
  let wasBefore = isUnderway?.() ?? false
  const look = () => {
    wasBefore &&= isUnderway?.() ?? false
    tell(wasBefore || isDone())
  }
  look()
  // Each press on the tip leads out of that program and back again, which is no news.
  if (awaited === 'other-program' && isInOtherProgram()) return () => undefined
  return together(
    useDesktopPanelStore.subscribe(look),
    useVoiceCommandsStore.subscribe(look),
    useCurrentDeviceStore.subscribe(look),
    useCameraControlsStore.subscribe(look),
  )
}
