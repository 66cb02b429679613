import { LocalDeviceControlIds, RemoteDeviceControlIds } from '#shared/commands'
import type { AppInterfaceControlOverride, CustomControl } from '#shared/devices'
import { type DisplayLocale, getClosestDisplayLocale, type VoiceLocale } from '#shared/localization'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

type Texts = typeof en
type GlobalControlId = keyof Texts

const textsIn: Readonly<Record<DisplayLocale, Texts>> = { en, es, fr, it, de, ja, 'zh-hans': zhHans }
const local = LocalDeviceControlIds

/** A name follows the phrase: of what to open, to close or to switch to. */
const prefixControls: readonly string[] = [
  RemoteDeviceControlIds.NorvantaOpenApp,
  local.NorvantaCloseApp,
  local.NorvantaChangeProfile,
]
/** Without these nobody could wake it up, or end what they dictate, by voice. */
const heardWhenPaused: readonly string[] = [local.NorvantaResumeVoiceControls]
const heardWhenDictating: readonly string[] = [local.NorvantaStopDictation, local.NorvantaPauseVoiceControls]

/** The controls that work on every computer of an account, with the user's own phrases where there are any. */
export const globalControls = (
  locale: VoiceLocale,
  overrides: readonly AppInterfaceControlOverride[],
): CustomControl[] => {
  const texts = textsIn[getClosestDisplayLocale(locale) ?? 'en']
  return (Object.keys(texts) as GlobalControlId[]).map((id) => {
    const { name, description, commands: defaultCommands } = texts[id]
    const own = overrides.find(({ appInterfaceControlId }) => appInterfaceControlId === id)?.commands ?? []
    return {
      id,
      name,
      description,
      commands: own.length > 0 ? own : defaultCommands,
      defaultCommands,
      isPrefixVoiceCommand: prefixControls.includes(id),
      allowWhenVoicePaused: heardWhenPaused.includes(id),
      allowWhenDictating: heardWhenDictating.includes(id),
      isProfileControl: false,
      isDeprecated: false,
    }
  })
}
