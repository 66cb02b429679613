import type {
  AudioEvent,
  CommandKeyMapping,
  KeybindingViewModel,
  Macro,
  MacroCommand,
  ProfileHotkey,
} from '#shared/devices'
import type { Translate, VoiceLocale } from '#shared/localization'

/** A macro while it is shown or edited: its inputs know their kinds. */
export interface EditedMacro extends Omit<Macro, 'commands'> {
  id: string
  commands: MacroCommand[]
}

export interface EditedAudioEvent extends Omit<AudioEvent, 'commands'> {
  commands: MacroCommand[]
}

/** What people edit of a profile. */
export interface ProfileContent {
  /** "" for a blank profile. */
  name: string
  /** The language of its spoken commands. */
  defaultLocale: VoiceLocale
  macros: readonly EditedMacro[]
  hotkeys: readonly ProfileHotkey[]
  /** One for each key that there is. */
  commandKeyMappings: readonly KeybindingViewModel[]
  /** Bindings of keys that this version doesn't know; they are only kept. */
  unknownKeyMappings: readonly CommandKeyMapping[]
  audioEvents: readonly EditedAudioEvent[]
  dictationCommands: readonly string[]
  associatedPrograms: readonly string[]
  suggestedGeneratePrompts: readonly string[]
  suggestedRewritePrompts: readonly string[]
}

/** Something that is wrong with a profile, and where it can be mended. */
export interface ConflictIndicator {
  key: string
  /** The element of the page that holds it. */
  scrollID: string
  displayString: string
  /** The route of that page. */
  pageLink: string
}

export interface ProfileConflictGroup {
  title: string
  subtitle?: string
  items: readonly ConflictIndicator[]
}

/** The fields at which the rules look; each takes those that it needs. */
export interface RuleInput
  extends Pick<
    ProfileContent,
    | 'macros'
    | 'commandKeyMappings'
    | 'audioEvents'
    | 'dictationCommands'
    | 'associatedPrograms'
    | 'defaultLocale'
  > {
  profileId: string | undefined
  t: Translate
}
