import { getKeyDisplayname, type MacroEvent } from '#shared/devices'
import { editorRoute } from '../editor-routes.ts'
import type { ConflictIndicator, RuleInput } from '../records.ts'
import { eventTitle, getConflictDisplayString, macroNameOf } from './display.ts'

type Input = Pick<RuleInput, 'macros' | 'profileId' | 't'>

const releases = ({ eventType }: MacroEvent) => eventType === 'KeyRelease' || eventType === 'KeyToggle'

/** Keys that stay down for good, because nothing in the profile lets go of them. */
export const getUnreleasedLatchedKeys = ({
  macros,
  profileId,
  defaultLocale,
  t,
}: Input & Pick<RuleInput, 'defaultLocale'>): ConflictIndicator[] => {
  if (macros.some(({ events }) => events.some(({ eventType }) => eventType === 'StopOutputs'))) return []
  const released = new Set(
    macros.flatMap(({ events }) => (events.some(releases) ? events.flatMap(({ keys }) => keys ?? []) : [])),
  )
  return macros.flatMap((macro) =>
    macro.events
      .filter(({ isKeyLatch }) => isKeyLatch)
      .flatMap(({ keys, eventType }) =>
        (keys ?? [])
          .filter((key) => !released.has(key))
          .map((key) => ({
            key: 'UnreleasedLatchedKey',
            scrollID: macro.id,
            pageLink: editorRoute(profileId),
            displayString: getConflictDisplayString(
              macroNameOf(macro, t),
              getKeyDisplayname(key, defaultLocale),
              eventTitle(eventType, t),
              t,
            ),
          })),
      ),
  )
}

/** Macros without any name are no duplicates of one another. */
export const getDuplicateMacroNames = ({ macros, profileId, t }: Input): ConflictIndicator[] => {
  const names = new Set<string>()
  return macros.flatMap((macro) => {
    const name = macroNameOf(macro, t)
    if (name === t('common:noName')) return []
    const isKnown = names.has(name)
    names.add(name)
    return isKnown
      ? [
          {
            key: 'DuplicateMacroName',
            scrollID: macro.id,
            pageLink: editorRoute(profileId),
            displayString: name,
          },
        ]
      : []
  })
}

/** Whether a step does nothing yet, because nobody said what it presses, types or says. */
export const isEmptyEvent = (event: MacroEvent): boolean => {
  const { eventType, keys, typedPhrase, outputSpeech, additionalInputContent } = event
  if (eventType === 'KeyPress' || releases(event)) return !keys?.length || keys.includes('')
  return (
    (eventType === 'Type' || eventType === 'PlayAudio') &&
    !(typedPhrase || outputSpeech || additionalInputContent)
  )
}

/** Steps that do nothing as long as nobody says what they press, type or say. */
export const getEmptyEvents = ({ macros, profileId, t }: Input): ConflictIndicator[] =>
  macros.flatMap((macro) =>
    macro.events.filter(isEmptyEvent).map(({ eventType }) => ({
      key: 'EmptyEvent',
      scrollID: macro.id,
      pageLink: editorRoute(profileId),
      displayString: `${macroNameOf(macro, t)}: ${eventTitle(eventType, t)}`,
    })),
  )
