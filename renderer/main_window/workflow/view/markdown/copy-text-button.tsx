import { useTranslation } from 'react-i18next'
import { useCopyText } from '#renderer/design-system/hooks'
import { TinyIconButton } from '#renderer/design-system/tiny'

/** Copies what the assistant has written. */
export const CopyTextButton = ({ text }: { text: string }) => {
  const { t } = useTranslation()
  const [copied, copy] = useCopyText()
  const label = t(copied ? 'common:aiHistory.copy.success' : 'common:aiHistory.copy.label')
  return (
    <TinyIconButton
      icon={copied ? 'check' : 'duplicate'}
      iconSize={0.875}
      label={label}
      tooltip={label}
      variant="diminished"
      onClick={() => void copy(text)}
    />
  )
}
