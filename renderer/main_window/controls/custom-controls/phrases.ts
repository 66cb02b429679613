import { isEqual } from 'es-toolkit'
import { restAfterPhrase } from '#shared/commands'
import { type CustomControl, type CustomControlGroup, type Macro, spokenGroups } from '#shared/devices'

export interface PhraseSets {
  /** Heard while listening is paused. */
  paused: ReadonlySet<string>
  /** Followed by free text. */
  prefix: ReadonlySet<string>
  /** Commands even during dictation. */
  dictation: ReadonlySet<string>
}

export const phraseSetsOf = (groups: readonly CustomControlGroup[]): PhraseSets => {
  const { global, ofDevices } = spokenGroups(groups)
  const controls = [...(global?.controls ?? []), ...ofDevices.flatMap((group) => group.controls)]
  const phrasesOf = (isWanted: (control: CustomControl) => boolean | null | undefined) =>
    new Set(controls.filter(isWanted).flatMap(({ commands }) => commands))
  return {
    paused: phrasesOf((control) => control.allowWhenVoicePaused),
    prefix: phrasesOf((control) => control.isPrefixVoiceCommand),
    dictation: phrasesOf((control) => control.allowWhenDictating),
  }
}

/**
 * The groups with only those controls for which people have chosen phrases of their own. All others follow them to
 * another language by themselves.
 */
export const withOwnPhrases = (groups: readonly CustomControlGroup[] = []): CustomControlGroup[] =>
  groups.flatMap((group) => {
    const controls = group.controls.filter(
      ({ commands, defaultCommands }) => defaultCommands && !isEqual(commands, defaultCommands),
    )
    return controls.length > 0 ? [{ ...group, controls }] : []
  })

interface Spoken {
  control: CustomControl
  rest: string | null
  length: number
}

const spokenIn = (text: string, control: CustomControl): Spoken[] =>
  control.commands.flatMap((phrase): Spoken[] => {
    if (phrase.trim().toLowerCase() === text.toLowerCase() && !control.isPrefixVoiceCommand)
      return [{ control, rest: null, length: Number.POSITIVE_INFINITY }]
    const rest = control.isPrefixVoiceCommand ? restAfterPhrase(text, phrase) : null
    return rest === null ? [] : [{ control, rest, length: phrase.trim().length }]
  })

/**
 * The macro of the control that somebody spoke. A whole phrase goes before the beginning of one, and a
 * longer beginning before a shorter: "close current" is not the application "current".
 */
export const macroOfSpokenControl = (
  command: string,
  groups: readonly CustomControlGroup[],
): Macro | null => {
  const text = command.trim().replace(/[\s.!?。！？]+$/u, '')
  const found = groups
    .flatMap((group) =>
      group.controls.flatMap((control) => spokenIn(text, control).map((spoken) => ({ ...spoken, group }))),
    )
    .reduce<(Spoken & { group: CustomControlGroup }) | null>(
      (best, spoken) => (best && best.length >= spoken.length ? best : spoken),
      null,
    )
  if (!found) return null
  const { control, group, rest } = found
  return {
    name: control.name,
    commands: [command],
    events: [
      {
        eventType: 'DeviceTypeCustomAction',
        deviceTypeCustomActionId: control.id,
        deviceTypeId: group.deviceTypeId,
        ...(rest !== null && { additionalInputContent: rest }),
      },
    ],
  }
}
