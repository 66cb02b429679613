import { type ReactNode, useState } from 'react'
import { RemoveButton } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import type { IconName } from '#renderer/design-system/icons'

interface ConfirmedRemovalProps {
  label: string
  icon: IconName
  /** Whom or what it removes, where several buttons have the same name. */
  about?: string
  title: string
  description?: string
  confirmText: string
  /** Details below the question. */
  children: ReactNode
  /** The question stays until it is done. */
  onConfirm(): Promise<void>
}

/** A button that ends a membership or an invitation, after a question. */
export const ConfirmedRemoval = ({
  label,
  icon,
  about,
  title,
  description,
  confirmText,
  children,
  onConfirm,
}: ConfirmedRemovalProps) => {
  const [isOpen, setIsOpen] = useState(false)
  const [isBusy, setIsBusy] = useState(false)
  const close = () => setIsOpen(false)
  const confirm = async () => {
    setIsBusy(true)
    await onConfirm()
    setIsBusy(false)
    close()
  }
  return (
    <>
      <RemoveButton startIcon={icon} aria-description={about} onClick={() => setIsOpen(true)}>
        {label}
      </RemoveButton>
      <ConfirmDialog
        open={isOpen}
        title={title}
        description={description}
        isDestructive
        confirmButtonText={confirmText}
        disabled={isBusy}
        onConfirm={() => void confirm()}
        onCancel={close}
        onClose={close}
      >
        {children}
      </ConfirmDialog>
    </>
  )
}
