import { EasyButton } from '#renderer/design-system/buttons'
import { useCopiedFlash } from '#renderer/design-system/hooks'
import { invokeFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'

interface CopyTextButtonProps {
  text: string
  label: string
  /** Said when the text could not be copied. */
  error: string
}

/** Copies a text, also one that isn't shown. */
export const CopyTextButton = ({ text, label, error }: CopyTextButtonProps) => {
  const [copied, flash] = useCopiedFlash()
  const copy = () =>
    invokeFromRenderer('computer-copy-text', text).then(
      () => flash(),
      () => publish('alertError', { message: error }),
    )
  return (
    <EasyButton startIcon={copied ? 'check' : 'duplicate'} onClick={() => void copy()}>
      {label}
    </EasyButton>
  )
}
