import { isEqual } from 'es-toolkit'
import { useCameraControlsStore } from '#renderer/camera'
import { useVoiceCommandsStore } from '#renderer/speech'
import { type Sense, type TourTrouble, useTourStore } from '#renderer/tour'
import { together } from '#shared/lib'
import { cameraTrouble } from '../camera/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { voiceTrouble } from '../voice/index.ts'

interface SenseState {
  /** Switched on, whether or not it works. */
  isOn(): boolean
  works(): boolean
  /** The key of the text that says why it doesn't work although it is switched on. */
  trouble(): string | null
}

export const senses: Readonly<Record<Sense, SenseState>> = {
  microphone: {
    isOn: () => useDesktopPanelStore.getState().isVoiceRunning,
    works: () => senses.microphone.isOn() && useVoiceCommandsStore.getState().isListening,
    trouble: () => (senses.microphone.isOn() ? voiceTrouble(useVoiceCommandsStore.getState()) : null),
  },
  camera: {
    isOn: () => useDesktopPanelStore.getState().isCameraRunning,
    works: () => senses.camera.isOn() && useCameraControlsStore.getState().isReady,
    trouble: () => (senses.camera.isOn() ? cameraTrouble(useCameraControlsStore.getState()) : null),
  },
}

/**
 * Has a tour say what keeps people from doing what it shows them, and end without congratulations when they never
 * could. Further steps that need the same are passed over: they would only repeat it.
 */
export const followSenses = (): (() => void) => {
  const worked = new Set<Sense>()
  let last: unknown
  const look = () => {
    const { steps, stepIndex, lastDirection, trouble, handleStepChange } = useTourStore.getState()
    const step = steps[stepIndex]
    const isNew = step !== last
    last = step
    if (!step) return worked.clear()
    for (const sense of ['microphone', 'camera'] as const) if (senses[sense].works()) worked.add(sense)

    let found: TourTrouble | null = null
    if (stepIndex === steps.length - 1) {
      const missing = steps.find(({ needs }) => needs && !worked.has(needs))?.needs
      const reason = missing && senses[missing].trouble()
      if (missing)
        found = {
          title: 'tour:unfinished.title',
          texts: [...(reason ? [reason] : []), `tour:unfinished.${missing}`],
        }
    } else if (step.needs) {
      const reason = senses[step.needs].trouble()
      const isTold = steps.findIndex(({ needs }) => needs === step.needs) < stepIndex
      if (reason && isNew && isTold && !worked.has(step.needs)) return handleStepChange(lastDirection)
      if (reason) found = { texts: [reason] }
    }
    if (!isEqual(found, trouble)) useTourStore.setState({ trouble: found })
  }
  look()
  return together(
    useTourStore.subscribe(look),
    useDesktopPanelStore.subscribe(look),
    useVoiceCommandsStore.subscribe(look),
    useCameraControlsStore.subscribe(look),
  )
}
