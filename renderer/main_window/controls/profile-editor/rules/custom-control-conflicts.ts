import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useCurrentUserStore } from '#renderer/session'
import { GLOBAL_CONTROLS } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { i18n } from '#shared/localization'
import { dictationRoute, editorRoute, keyBindingsRoute } from '../editor-routes.ts'
import type { ConflictIndicator, RuleInput } from '../records.ts'

type Input = Pick<RuleInput, 'macros' | 'dictationCommands' | 'commandKeyMappings'>
interface Use {
  name: string
  id: string
  pageLink: string
}

const normalise = (command: string) => command.trim().toLowerCase()

/** For every input what the profile uses it for. */
const usesIn = ({ macros, dictationCommands, commandKeyMappings }: Input, profileId: string | undefined) => {
  const uses = new Map<string, Use[]>()
  const note = (command: string, use: Use) => {
    const value = normalise(command)
    if (value) uses.set(value, [...(uses.get(value) ?? []), use])
  }
  for (const { id, name, commands } of macros)
    for (const { command } of commands)
      note(command, { name: name || i18n.t('common:noName'), id, pageLink: editorRoute(profileId) })
  for (const { key, displayName, commands } of commandKeyMappings)
    for (const { command } of commands)
      note(command, {
        name: `${i18n.t('common:keys.title')}: ${displayName}`,
        id: key,
        pageLink: keyBindingsRoute(profileId),
      })
  for (const keyword of dictationCommands)
    note(keyword, {
      name: i18n.t('common:dictation.title'),
      id: 'dictation',
      pageLink: dictationRoute(profileId),
    })
  return uses
}

/** Inputs of the profile that also fire a control of Norvanta or of a device. */
export const customControlConflicts = (input: Input, profileId: string | undefined) => {
  const isOptOut =
    useCurrentUserStore.getState().currentUser?.userPreferences.isWarningConflictIndicatorsOptOut
  const uses = isOptOut ? new Map<string, Use[]>() : usesIn(input, profileId)
  const globalCommandConflictDisplay: ConflictIndicator[] = []
  const ofDevices = new Map<string, ConflictIndicator[]>()
  for (const entry of useGlobalCustomControlsStore.getState().getAllCustomCommandsMap().values()) {
    const value = normalise(entry.value)
    for (const { name, id, pageLink } of uses.get(value) ?? []) {
      const finding = {
        key: createUUID(),
        scrollID: id,
        pageLink,
        displayString: i18n.t('common:customControls.conflictIndicators.both', {
          value,
          one: `${entry.deviceName}: ${entry.name}`,
          other: name,
        }),
      }
      if (entry.source === GLOBAL_CONTROLS) globalCommandConflictDisplay.push(finding)
      else ofDevices.set(entry.source, [...(ofDevices.get(entry.source) ?? []), finding])
    }
  }
  return { globalCommandConflictDisplay, deviceCommandConflictDisplay: [...ofDevices.values()].flat() }
}
