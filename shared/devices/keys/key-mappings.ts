import { type CommandType, GetCommandType } from '#shared/commands'
import { type DisplayLocale, getClosestDisplayLocale } from '#shared/localization'
import type { DevicePlatform } from '../device.ts'
import { keyNames } from '../key-names/index.ts'
import type { CommandKeyMapping } from '../profile.ts'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

/** An input command while it is edited. */
export interface MacroCommand {
  command: string
  commandType: CommandType
  /** The quick-action button that a "hotkey" input belongs to. */
  hotkeyLocalId?: string
}

/** A key binding as it is shown and edited. */
export interface KeybindingViewModel {
  key: string
  displayName: string
  alternateKeys: string[]
  icon: string
  platform: DevicePlatform
  commands: MacroCommand[]
}

const DEFAULT_ICON = 'keySpace'

/** For each key its shown name and what people say for it; a key that is its own name stands in none. */
type KeyTexts = Partial<Record<string, string[]>>
const textsIn: Readonly<Record<DisplayLocale, KeyTexts>> = { en, es, fr, it, de, ja, 'zh-hans': zhHans }

const commandOf = (command: string): MacroCommand => ({ command, commandType: GetCommandType(command) })

const mappingIn = (locale: DisplayLocale): KeybindingViewModel[] =>
  keyNames.map(({ key, alternateKeys = [], icon = DEFAULT_ICON, platform = 'generic' }) => {
    const [displayName = key, phrase = key] = textsIn[locale][key] ?? []
    return {
      key,
      displayName,
      alternateKeys: [...alternateKeys],
      icon,
      platform,
      commands: [commandOf(phrase)],
    }
  })

/** The bindings that a new profile can start with, in every display language. */
export const defaultKeyMappings: Readonly<Record<DisplayLocale, readonly KeybindingViewModel[]>> = {
  en: mappingIn('en'),
  es: mappingIn('es'),
  fr: mappingIn('fr'),
  it: mappingIn('it'),
  de: mappingIn('de'),
  ja: mappingIn('ja'),
  'zh-hans': mappingIn('zh-hans'),
}

/** The keys that a system has; "generic" gives those of all. */
export const getDefaultKeyMapping = (
  locale: string,
  platform: DevicePlatform = 'generic',
): readonly KeybindingViewModel[] => {
  const language = getClosestDisplayLocale(locale)
  const mapping = language ? defaultKeyMappings[language] : []
  return platform === 'generic'
    ? mapping
    : mapping.filter((entry) => entry.platform === 'generic' || entry.platform === platform)
}

const entryOf = (key: string, locale: string): KeybindingViewModel | undefined =>
  getDefaultKeyMapping(locale).find((entry) => entry.key === key)

/** The key that a name stands for: its own, its shown name or another one. */
export const getKeyValue = (name: string, locale: string): string => {
  const mapping = getDefaultKeyMapping(locale)
  const entry =
    mapping.find(({ key }) => key === name) ??
    mapping.find(({ displayName }) => displayName === name) ??
    mapping.find(({ alternateKeys }) => alternateKeys.includes(name))
  return entry?.key ?? name
}

export const getKeyDisplayname = (key: string, locale: string): string => {
  const name = entryOf(key, locale)?.displayName ?? key
  return name.length === 1 ? name.toUpperCase() : name
}

export const getKeyIcon = (key: string, locale: string): string => {
  const value = getKeyValue(key, locale)
  return entryOf(value, locale)?.icon ?? value
}

/** A profile's binding in the form in which it is edited. */
export const KeybindingViewModelFromModel = (
  { key, commands }: CommandKeyMapping,
  locale: string,
  alternateKeys: string[] = [],
  platform?: DevicePlatform,
): KeybindingViewModel => {
  const entry = getDefaultKeyMapping(locale, platform).find((other) => other.key === key)
  return {
    key,
    displayName: entry?.displayName ?? key,
    alternateKeys,
    icon: getKeyIcon(key, locale),
    platform: entry?.platform ?? 'generic',
    commands: commands.map(commandOf),
  }
}
