import { getMacroFallbackName } from '#shared/commands'
import { getEventTypeDisplayName, type MacroEventType } from '#shared/devices'
import type { Translate } from '#shared/localization'
import type { EditedMacro } from '../records.ts'

/** What a macro is called wherever people read of it. */
export const macroNameOf = (
  { name, commands }: Pick<EditedMacro, 'name' | 'commands'>,
  t: Translate,
  command = commands[0]?.command,
): string => name || getMacroFallbackName(command, t)

export const getConflictDisplayString = (
  container: string,
  commandOrKeyName: string,
  commandOrEventType: string,
  t: Translate,
): string =>
  t('common:profile.conflictIndicators.conflictIndicatorDisplayString', {
    container,
    commandOrKeyName,
    commandOrEventType,
  })

export const eventTitle = (eventType: MacroEventType, t: Translate): string =>
  t(`common:${getEventTypeDisplayName(eventType)}`)
