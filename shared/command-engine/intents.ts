import { corroboratesCommandTrigger, startsWithCommandTrigger } from '#shared/commands'
import type { CustomControl, Macro, UserDeviceProfile } from '#shared/devices'

/** In "voiceMouse" mode a number picks one of the marks on the screen. */
export type IntentMode = 'default' | 'voiceMouse'

export interface DetectedIntents {
  /** The best first. Intents are named "macro.<place in the list>.<name>" and "control.<id>". */
  readonly classifications: readonly { readonly intent: string; readonly score: number }[]
  readonly entities: readonly {
    readonly entity: string
    readonly option?: string
    readonly sourceText?: string
  }[]
}

/** Guesses what a phrase means that is no command word for word. */
export interface NluService {
  detectIntent(
    text: string,
    profile: UserDeviceProfile,
    customControls: readonly CustomControl[],
    profiles: readonly UserDeviceProfile[],
    mode: IntentMode,
  ): Promise<DetectedIntents>
}

export interface IntentOptions {
  /** Whether intents may be guessed at all. */
  readonly isEnabled: boolean
  readonly isVoiceMouse: boolean
  /** True when the caller carried the control out itself. */
  readonly handleControl?: (controlId: string) => boolean
  /** False forbids a match. */
  readonly accepts?: (
    commands: readonly string[],
    match: { readonly controlId?: string; readonly isPrefixCommand?: boolean },
  ) => boolean
}

interface IntentActions {
  readonly profile: UserDeviceProfile
  readonly customControls: readonly CustomControl[]
  runMacro(macro: Macro): void
  runControl(controlId: string, label: string, value: string): void
}

const MINIMUM_SCORE = 0.75

/** Runs what the best guess stands for, if the words that were said bear it out. */
export const runDetectedIntent = (
  text: string,
  { classifications, entities }: DetectedIntents,
  { handleControl, accepts = () => true }: IntentOptions,
  { profile, customControls, runMacro, runControl }: IntentActions,
): boolean => {
  const [best] = classifications
  if (!best || best.score <= MINIMUM_SCORE) return false
  const [kind, key = ''] = best.intent.split('.')

  if (kind === 'macro') {
    const macro = profile.configuration.macros[Number.parseInt(key, 10)]
    const commands = macro?.commands ?? []
    if (!macro || !corroboratesCommandTrigger(text, commands) || !accepts(commands, {})) return false
    runMacro(macro)
    return true
  }

  if (kind !== 'control') return false
  if (handleControl?.(key)) return true
  const control = customControls.find(({ id }) => id === key)
  if (!control || !corroboratesCommandTrigger(text, control.commands)) return false
  const isPrefixCommand = control.isPrefixVoiceCommand ?? false
  if (!accepts(control.commands, { controlId: key, isPrefixCommand })) return false
  const [entity] = entities
  const value = isPrefixCommand ? entity?.option || entity?.sourceText || '' : ''
  if (isPrefixCommand && (!value || !startsWithCommandTrigger(text, control.commands))) return false
  runControl(key, control.name || 'Control', value)
  return true
}
