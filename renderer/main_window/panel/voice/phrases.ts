import { pressesOf } from '#renderer/controls/commands'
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

/** Nobody says all of "I have read and accept the terms". */
export const beginningOf = (name: string): string => name.trim().split(/\s+/).slice(0, 3).join(' ')

/** The phrases that bring somebody past new terms, each as it stands in a sentence: “tap I have read”. */
export const phrasesForTerms = (): string[] =>
  [beginningOf(i18n.t('common:tos.confirm')), i18n.t('common:tos.accept')].flatMap((name) =>
    pressesOf([name]).slice(0, 1).map(quoted),
  )

/** The phrase for a control of Norvanta, as it stands in a sentence. Empty when there is nothing. */
export const controlPhrase = (
  controlId: string,
  groups: readonly CustomControlGroup[] | null | undefined,
): string => {
  const controls = (groups ?? []).flatMap((group) => group.controls)
  const phrase = controls.find(({ id }) => id === controlId)?.commands[0]
  return phrase ? quoted(phrase) : ''
}
