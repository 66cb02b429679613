import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { GLOBAL_CONTROLS } from '#shared/devices'

interface SharedPhrase {
  value: string
  /** The other control that has it. */
  controlName: string
}

const heard = (phrase: string) => phrase.trim().toLowerCase()

/**
 * The phrases of a control that another one listens for as well: only one of the two would ever run. A whole
 * phrase and the beginning of one don't get in each other's way.
 */
export const sharedPhrasesOf = (controlId: string, deviceId: string): SharedPhrase[] => {
  const groups = useGlobalCustomControlsStore.getState().availableCustomControls ?? []
  const control = groups
    .find((group) => group.deviceId === deviceId)
    ?.controls.find(({ id }) => id === controlId)
  if (!control) return []
  const phrases = new Set(control.commands.map(heard))
  // Of the devices only one listens at a time, together with Norvanta itself.
  const others = groups
    .filter((group) => [group.deviceId, deviceId].includes(GLOBAL_CONTROLS) || group.deviceId === deviceId)
    .flatMap(({ controls }) => controls)
    .filter(
      (other) =>
        other !== control && Boolean(other.isPrefixVoiceCommand) === Boolean(control.isPrefixVoiceCommand),
    )
  return [...phrases].flatMap((value) =>
    others
      .filter(({ commands }) => commands.some((phrase) => heard(phrase) === value))
      .map(({ name }) => ({ value, controlName: name })),
  )
}
