import { onRendererEvent } from '#renderer/messaging'
import { followDisplayLanguage } from '#renderer/session'
import { getDeviceControlIdTranslationBase } from '#shared/commands'
import type { ControlResult } from '#shared/ipc'
import { together } from '#shared/lib'
import { DefaultDisplayLocale, i18n, type LocalePreferences } from '#shared/localization'
import { DISPLAY_LOCALE } from '#shared/session'
import type { IconName } from '#shared/theme'

/** Something that was just done. */
export interface CommandFeedItem {
  readonly command: string
  /** The text that people read of the event. */
  readonly output: string
  /** "local" comes from the current profile, "global" works with every profile. */
  readonly variant: 'local' | 'global'
  readonly icon: IconName
}

const describeResult = ({ state, commandId, additionalText }: ControlResult): string => {
  const key = `${getDeviceControlIdTranslationBase(commandId)}.${state}`
  return i18n.t(key, { defaultValue: '', ...(additionalText !== undefined && { value: additionalText }) })
}

const followLanguage = async ({ defaultLocale }: LocalePreferences): Promise<void> => {
  if (!defaultLocale || defaultLocale === i18n.language) return
  try {
    await i18n.changeLanguage(defaultLocale)
    localStorage.setItem(DISPLAY_LOCALE, defaultLocale)
  } catch {
    console.error(`Unsupported language ${defaultLocale}. Defaulting to ${DefaultDisplayLocale}`)
  }
}

/** Tells of everything that belongs into the feed. The result ends it. */
export const followCommands = (add: (item: CommandFeedItem) => void): (() => void) => {
  const addProfile = (command: string, icon: IconName, key: string) => (name: string) =>
    add({ command, output: i18n.t(key, { value: name || '-' }), variant: 'global', icon })
  return together(
    onRendererEvent('command-event', ({ command, output }) =>
      add({ command, output, variant: 'local', icon: 'logo' }),
    ),
    onRendererEvent('control-event', ({ command, output }) =>
      add({ command, output, variant: 'global', icon: 'hub' }),
    ),
    onRendererEvent(
      'controls-profile-followed',
      addProfile(
        'norvanta-auto-profile-change',
        'virtualApps',
        'common:profile.autoProfileSwitching.commandOverlay.command',
      ),
    ),
    onRendererEvent(
      'controls-profile-changed',
      addProfile('norvanta-profile-change', 'hub', 'common:customControls.changeProfile.success'),
    ),
    onRendererEvent('control-result', (result) => {
      const output = describeResult(result)
      if (output) add({ command: result.commandId, output, variant: 'global', icon: 'logo' })
    }),
    onRendererEvent('hub-locales-updated', (preferences) => void followLanguage(preferences)),
    followDisplayLanguage(),
  )
}
