import { type RefObject, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog, type ConfirmDialogProps } from '../dialogs/index.ts'
import { type NavigationBlocker, useNavigationBlocker, useUnsavedWork } from '../hooks/index.ts'

type Texts = 'title' | 'description' | 'confirmButtonText' | 'cancelButtonText'

interface UnsavedChangesDialogProps
  extends Omit<ConfirmDialogProps, Texts | 'open' | 'onConfirm' | 'onCancel' | 'onClose'>,
    Partial<Pick<ConfirmDialogProps, Texts>>,
    Pick<NavigationBlocker, 'mayPass'> {
  hasChanges: boolean
  setHasChanges(hasChanges: boolean): void
  onSave(): void | Promise<void>
}

/** Leads the keyboard to the first mistake that a refused save has marked, once the question is out of its way. */
const WayToMistake = ({ isRefused }: { isRefused: RefObject<boolean> }) => {
  useEffect(
    () => () => {
      if (isRefused.current) document.querySelector<HTMLElement>('[aria-invalid=true]')?.focus()
      isRefused.current = false
    },
    [isRefused],
  )
  return null
}

/** Asks before changes are lost. Mounted by the page that has them. */
export const UnsavedChangesDialog = ({
  hasChanges,
  setHasChanges,
  onSave,
  mayPass,
  disabled = false,
  ...rest
}: UnsavedChangesDialogProps) => {
  const { t } = useTranslation()
  useUnsavedWork(hasChanges)
  const isRefused = useRef(false)
  const { openDialog, isConfirming, handleConfirm, handleCancel, handleContinue } = useNavigationBlocker({
    shouldBlock: hasChanges,
    mayPass,
    onConfirm: async () => {
      isRefused.current = true
      await onSave()
      isRefused.current = false
    },
  })
  return (
    <ConfirmDialog
      {...rest}
      open={openDialog}
      title={rest.title ?? t('common:unsaved.title')}
      description={rest.description ?? t('common:unsaved.description')}
      confirmButtonText={rest.confirmButtonText ?? t('common:unsaved.confirm')}
      cancelButtonText={rest.cancelButtonText ?? t('common:unsaved.cancel')}
      disabled={disabled || isConfirming}
      onConfirm={handleConfirm}
      onCancel={() => {
        handleContinue()
        setHasChanges(false)
      }}
      onClose={handleCancel}
    >
      <WayToMistake isRefused={isRefused} />
    </ConfirmDialog>
  )
}
