import { useTranslation } from 'react-i18next'
import { publish } from '#shared/events'
import { useCopiedFlash } from '../hooks/index.ts'
import { TinyIconButton } from '../tiny/index.ts'

interface CopyButtonProps {
  text?: string
  label?: string
  /** Said when the text could not be copied. */
  error?: string
}

const CopyButton = ({ text = '', label, error }: CopyButtonProps) => {
  const { t } = useTranslation()
  const [copied, flash] = useCopiedFlash()

  const copy = async () => {
    try {
      await navigator.clipboard.writeText(text)
      flash()
    } catch {
      publish('alertError', { message: error ?? t('common:aiHistory.copy.error') })
    }
  }
  return (
    <TinyIconButton
      icon={copied ? 'check' : 'duplicate'}
      label={label ?? t('common:aiHistory.copy.label')}
      tooltip={t(copied ? 'common:aiHistory.copy.success' : 'common:aiHistory.copy.label')}
      onClick={copy}
    />
  )
}
export default CopyButton
