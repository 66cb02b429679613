import { useGlobalCustomControlsStore } from '#renderer/controls'
import { useTourStore } from '#renderer/tour'
import { LocalDeviceControlIds, restAfterPhrase } from '#shared/commands'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'

/** What a command does may move the tour by itself, and then counts as its one step. */
const EFFECT_MS = 1000

/** Whether the text calls a built-in control, such as "open notes". */
const calls = (controlId: string, text: string): boolean =>
  (useGlobalCustomControlsStore.getState().availableCustomControls ?? [])
    .flatMap(({ controls }) => controls)
    .filter(({ id }) => id === controlId)
    .some(({ commands }) => commands.some((phrase) => restAfterPhrase(text, phrase) !== null))

/** Moves the tour on when somebody gives a command, by one step at the most. */
export const followCommands = (): (() => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const follow = (text: string) => {
    const { tourKey, steps, stepIndex, handleStepChange } = useTourStore.getState()
    const step = steps[stepIndex]
    // The button that somebody presses by its name decides itself where the tour goes.
    if (!step || !text.trim() || calls(LocalDeviceControlIds.NorvantaClickByName, text)) return
    if (step.voiceCommand && !calls(step.voiceCommand, text)) return
    clearTimeout(timer)
    timer = setTimeout(() => {
      const now = useTourStore.getState()
      if (now.tourKey === tourKey && now.stepIndex === stepIndex) handleStepChange('next')
    }, EFFECT_MS)
  }
  return together(
    () => clearTimeout(timer),
    subscribe('voiceCommandFinal', ({ text }) => follow(text)),
    subscribe('hotkeyCommand', ({ command }) => follow(command)),
  )
}
