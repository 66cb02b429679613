import { type CustomControl, type CustomControlGroup, GLOBAL_CONTROLS, type Macro } from '#shared/devices'

export interface PhraseSets {
  /** Heard while listening is paused. */
  paused: ReadonlySet<string>
  /** Followed by free text. */
  prefix: ReadonlySet<string>
  /** Commands even during dictation. */
  dictation: ReadonlySet<string>
}

/** A device without a type can't be controlled by voice. */
const isHeard = ({ deviceId, deviceTypeId }: CustomControlGroup): boolean =>
  deviceId === GLOBAL_CONTROLS || deviceId !== deviceTypeId

export const phraseSetsOf = (groups: readonly CustomControlGroup[]): PhraseSets => {
  const controls = groups.filter(isHeard).flatMap((group) => group.controls)
  const phrasesOf = (isWanted: (control: CustomControl) => boolean | null | undefined) =>
    new Set(controls.filter(isWanted).flatMap(({ commands }) => commands))
  return {
    paused: phrasesOf((control) => control.allowWhenVoicePaused),
    prefix: phrasesOf((control) => control.isPrefixVoiceCommand),
    dictation: phrasesOf((control) => control.allowWhenDictating),
  }
}

/** Chinese and Japanese put no blank between the phrase and what follows. */
const writtenWithoutBlanks = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]$/u

/** What follows the phrase, in the words of the speaker, or null when the text doesn't begin with it. */
const restAfter = (text: string, phrase: string): string | null => {
  const start = phrase.trim().toLowerCase()
  if (!start || !text.toLowerCase().startsWith(start)) return null
  const rest = text.slice(start.length)
  if (!writtenWithoutBlanks.test(start) && !/^[\s,:]/.test(rest)) return null
  return rest.replace(/^[\s,:、，：]+/u, '').trim() || null
}

interface Spoken {
  control: CustomControl
  rest: string | null
  length: number
}

const spokenIn = (text: string, control: CustomControl): Spoken[] =>
  control.commands.flatMap((phrase): Spoken[] => {
    if (phrase.trim().toLowerCase() === text.toLowerCase() && !control.isPrefixVoiceCommand)
      return [{ control, rest: null, length: Number.POSITIVE_INFINITY }]
    const rest = control.isPrefixVoiceCommand ? restAfter(text, phrase) : null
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
