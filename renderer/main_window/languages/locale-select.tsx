import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FieldLabel } from '#renderer/design-system/content'
import { FormGroup } from '#renderer/design-system/fields'
import { Select } from '#renderer/design-system/kit'
import { VisuallyHidden } from '#renderer/design-system/type'
import { type DisplayLocale, locales, type VoiceLocale } from '#shared/localization'
import { useLocaleDisplayName } from './use-locale-display-name.ts'

interface LocaleOf {
  display: DisplayLocale
  voice: VoiceLocale
}

export interface LocaleSelectProps<Variant extends keyof LocaleOf> {
  variant: Variant
  value: LocaleOf[Variant]
  onChange(locale: LocaleOf[Variant]): void
  disabled?: boolean
  /** What stands around it says already what it is. */
  hideLabel?: boolean
}

const WideSelect = styled(Select)`
  width: 100%;
` as typeof Select

/** What people type to find a language: its own name, or the other one where their keyboard hasn't the letters for that. */
const typedName = (name: string): string => name.replace(/^[^\p{Script=Latin}]+ — /u, '')

/** The languages that Norvanta shows or understands. */
export const LocaleSelect = <Variant extends keyof LocaleOf>({
  variant,
  value,
  onChange,
  disabled,
  hideLabel = false,
}: LocaleSelectProps<Variant>) => {
  const { t } = useTranslation()
  const nameOf = useLocaleDisplayName()
  const Label = hideLabel ? VisuallyHidden : FieldLabel
  const titleKey: string = `common:localization.${variant}.title`
  const labelId = `${variant}_language_field`
  const choices = locales[variant] as readonly LocaleOf[Variant][]
  return (
    <FormGroup>
      <Label as="span" id={labelId}>
        {t(titleKey)}
      </Label>
      <WideSelect
        aria-labelledby={labelId}
        options={choices.map((locale) => {
          const label = nameOf(locale)
          return { value: locale, label, textValue: typedName(label) }
        })}
        value={value}
        onChange={onChange}
        disabled={disabled}
      />
    </FormGroup>
  )
}
