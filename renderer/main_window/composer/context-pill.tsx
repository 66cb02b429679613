import { useTranslation } from 'react-i18next'
import { CONTEXT_SOURCES, type PanelContextValue } from '#renderer/context'
import { RemovableChip } from '#renderer/design-system/composer'

interface ContextPillProps {
  value: PanelContextValue
  onRemove(): void
}

/** The text that a request is about. */
export const ContextPill = ({ value, onRemove }: ContextPillProps) => {
  const { t } = useTranslation()
  const labelKey = CONTEXT_SOURCES.find(({ id }) => id === value.source)?.labelKey
  const text = value.source === 'other' ? (value.customText ?? '') : labelKey ? t(labelKey) : ''
  return <RemovableChip text={text} label={t('common:microphone.context.remove')} onClick={onRemove} />
}
