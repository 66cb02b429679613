import { useTranslation } from 'react-i18next'
import { useCopyText } from '../hooks/index.ts'
import { TinyIconButton } from '../tiny/index.ts'

interface CopyButtonProps {
  text?: string
  label?: string
  /** Said when the text could not be copied. */
  error?: string
}

const CopyButton = ({ text = '', label, error }: CopyButtonProps) => {
  const { t } = useTranslation()
  const [copied, copy] = useCopyText(error)
  return (
    <TinyIconButton
      icon={copied ? 'check' : 'duplicate'}
      label={label ?? t('common:aiHistory.copy.label')}
      tooltip={t(copied ? 'common:aiHistory.copy.success' : 'common:aiHistory.copy.label')}
      onClick={() => void copy(text)}
    />
  )
}
export default CopyButton
