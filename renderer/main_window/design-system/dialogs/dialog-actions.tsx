import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { IconName } from '#shared/theme'
import { Button } from '../buttons/index.ts'
import { StyledDialogActions } from './dialog-styles.ts'

/** What every dialog asks of its caller; the caller closes it. */
export interface DialogChoices {
  onConfirm?(): void
  confirmButtonText?: string
  confirmIcon?: IconName
  onCancel?(): void
  cancelButtonText?: string
  cancelIcon?: IconName
  cancelDisabled?: boolean
}

interface DialogActionsProps extends DialogChoices {
  confirmDisabled?: boolean
  confirmStartComponent?: ReactNode
  children?: ReactNode
}

export const DialogActions = ({
  onConfirm,
  confirmButtonText,
  confirmIcon,
  confirmDisabled,
  confirmStartComponent,
  onCancel,
  cancelButtonText,
  cancelIcon,
  cancelDisabled,
  children,
}: DialogActionsProps) => {
  const { t } = useTranslation()
  const cancelLabel = cancelButtonText ?? t('common:cancel')
  return (
    <StyledDialogActions>
      {children}
      {onCancel && cancelLabel && (
        <Button
          $size="small"
          $color="simple"
          startIcon={cancelIcon}
          iconSize={1.125}
          disabled={cancelDisabled}
          onClick={() => onCancel()}
        >
          {cancelLabel}
        </Button>
      )}
      {onConfirm && (
        <Button
          $size="small"
          $color="secondary"
          startIcon={confirmStartComponent ? undefined : confirmIcon}
          startComponent={confirmStartComponent}
          iconSize={1.125}
          disabled={confirmDisabled}
          onClick={() => onConfirm()}
        >
          {confirmButtonText ?? t('common:save')}
        </Button>
      )}
    </StyledDialogActions>
  )
}
