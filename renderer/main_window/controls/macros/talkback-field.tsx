import { useTranslation } from 'react-i18next'
import { StyledTextField } from '#renderer/design-system/fields'

interface TalkbackFieldProps {
  value: string
  onChange(text: string): void
  disabled?: boolean
}

/** What Norvanta says aloud. */
export const TalkbackField = ({ value, onChange, disabled }: TalkbackFieldProps) => {
  const { t } = useTranslation()
  return (
    <StyledTextField
      fullWidth
      label={t('common:talkback.title')}
      placeholder={t('common:talkback.question')}
      value={value}
      disabled={disabled}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}
