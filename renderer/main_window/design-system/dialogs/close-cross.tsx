import { useTranslation } from 'react-i18next'
import { TinyIconButton, type TinyIconButtonProps } from '../tiny/index.ts'
import type { DialogChoices } from './dialog-actions.tsx'

interface CloseCrossProps extends Pick<TinyIconButtonProps, 'variant' | 'tooltip' | 'tooltipPlacement'> {
  /** The buttons at the end of the dialog. */
  choices: DialogChoices
  onClose(): void
}

/**
 * Closes a dialog from its corner. Where a button below has the same name the cross is there for the mouse alone:
 * whoever says "click close" would be asked which of the two they mean.
 */
export const CloseCross = ({ choices, onClose, ...rest }: CloseCrossProps) => {
  const { t } = useTranslation()
  const label = t('common:close')
  const { onConfirm, confirmButtonText, onCancel, cancelButtonText } = choices
  const isNamedBelow = (onConfirm && confirmButtonText === label) || (onCancel && cancelButtonText === label)
  return (
    <TinyIconButton
      {...rest}
      {...(isNamedBelow && { 'aria-hidden': true, tabIndex: -1 })}
      icon="closeX"
      label={label}
      onClick={() => onClose()}
    />
  )
}
