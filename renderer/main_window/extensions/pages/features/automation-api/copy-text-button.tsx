import { EasyButton } from '#renderer/design-system/buttons'
import { useCopyText } from '#renderer/design-system/hooks'

interface CopyTextButtonProps {
  text: string
  label: string
  /** Said when the text could not be copied. */
  error: string
}

/** Copies a text, also one that isn't shown. */
export const CopyTextButton = ({ text, label, error }: CopyTextButtonProps) => {
  const [copied, copy] = useCopyText(error)
  return (
    <EasyButton startIcon={copied ? 'check' : 'duplicate'} onClick={() => void copy(text)}>
      {label}
    </EasyButton>
  )
}
