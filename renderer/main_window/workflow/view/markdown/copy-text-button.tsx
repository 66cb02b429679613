import { useTranslation } from 'react-i18next'
import { useCopiedFlash } from '#renderer/design-system/hooks'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { invokeFromRenderer } from '#renderer/messaging'

/** Copies also while another program has the keyboard, as it often has beside the panel. */
export const CopyTextButton = ({ text }: { text: string }) => {
  const { t } = useTranslation()
  const [copied, flash] = useCopiedFlash()
  const copy = () =>
    invokeFromRenderer('computer-copy-text', text).then(
      () => flash(),
      () => undefined,
    )
  const label = t(copied ? 'common:aiHistory.copy.success' : 'common:aiHistory.copy.label')
  return (
    <TinyIconButton
      icon={copied ? 'check' : 'duplicate'}
      iconSize={0.875}
      label={label}
      tooltip={label}
      variant="diminished"
      onClick={copy}
    />
  )
}
