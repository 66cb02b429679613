import { useTranslation } from 'react-i18next'
import { StyledTextField, type TextFieldProps } from '#renderer/design-system/fields'

interface PlainFieldProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'label'> {
  value: string
  onChange(text: string): void
}

/** A phrase after which everything that is said gets typed. */
export const DictationPhraseField = ({ onChange, ...rest }: Omit<PlainFieldProps, 'placeholder'>) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      fullWidth
      {...rest}
      label={t('common:dictation.title')}
      placeholder={t('common:dictation.question')}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}

/** Something to ask of the model, offered in the panel. */
export const SuggestedPromptField = ({ onChange, ...rest }: PlainFieldProps) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      fullWidth
      {...rest}
      label={t('common:profile.suggestedPrompts.title')}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}
