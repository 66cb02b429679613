import { GetCommandType } from '#shared/commands'
import type { CustomControlGroup, UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'

const EXAMPLES = 2

const quoted = (text: string): string => i18n.t('common:panel.phrase', { text })

/** Phrases that work now, as they stand in a sentence: “say hello” or “scroll down”. Empty when there are none. */
export const examplePhrases = (profile: UserDeviceProfile | null | undefined): string => {
  const examples = (profile?.configuration.macros ?? [])
    .flatMap(({ commands }) => commands?.find((command) => GetCommandType(command) === 'voice') ?? [])
    .slice(0, EXAMPLES)
  return new Intl.ListFormat(i18n.language, { type: 'disjunction' }).format(examples.map(quoted))
}

/** What people say for a control of Norvanta, as it stands in a sentence. Empty when there is nothing. */
export const controlPhrase = (
  controlId: string,
  groups: readonly CustomControlGroup[] | null | undefined,
): string => {
  const controls = (groups ?? []).flatMap((group) => group.controls)
  const phrase = controls.find(({ id }) => id === controlId)?.commands[0]
  return phrase ? quoted(phrase) : ''
}
