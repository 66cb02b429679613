import { isEqual } from 'es-toolkit'
import { LocalDeviceControlIds, restAfterPhrase } from '#shared/commands'
import {
  type CustomControl,
  type CustomControlGroup,
  GLOBAL_CONTROLS,
  type Macro,
  spokenGroups,
} from '#shared/devices'

const ids = LocalDeviceControlIds

/** They bring somebody's commands back. */
const leadingBack: readonly string[] = [
  ids.NorvantaResumeVoiceControls,
  ids.NorvantaStopDictation,
  ids.NorvantaStopOptimisticMode,
]
/** Without them nobody could turn back by voice from a device that knows nothing of Norvanta's windows. */
const forOwnWindows: readonly string[] = [
  ids.NorvantaClickByName,
  ids.NorvantaOpenPanel,
  ids.NorvantaClosePanel,
]

/** A phrase that somebody chose may be one that no recogniser hears, so the first ones lead back, too. */
const withFirstPhrases = (control: CustomControl): CustomControl =>
  leadingBack.includes(control.id)
    ? { ...control, commands: [...new Set([...control.commands, ...(control.defaultCommands ?? [])])] }
    : control

/** What can be said to a device: its own controls, those of Norvanta, and some of this computer's. */
export const groupsHeardFor = (
  deviceId: string | undefined,
  ownDeviceId: string | null,
  groups: readonly CustomControlGroup[],
): CustomControlGroup[] => {
  const heard = groups.filter((group) => group.deviceId === deviceId || group.deviceId === GLOBAL_CONTROLS)
  const known = heard.flatMap(({ controls }) => controls.map(({ id }) => id))
  const isMissing = ({ id }: CustomControl) => forOwnWindows.includes(id) && !known.includes(id)
  const own = groups.filter((group) => deviceId && group.deviceId === ownDeviceId && !heard.includes(group))
  return [
    ...heard.map((group) => ({ ...group, controls: group.controls.map(withFirstPhrases) })),
    ...own.map((group) => ({ ...group, controls: group.controls.filter(isMissing) })),
  ]
}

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
    new Set(controls.filter(isWanted).flatMap((control) => withFirstPhrases(control).commands))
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
