import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'

interface ConfirmedButtonProps {
  label: string
  /** Key of the question's texts: "title", "description" and, without a text of its own, "confirm". */
  question: string
  confirmText?: string
  /** For a button whose name doesn't tell it from others. */
  describedBy?: string
  /** The question stays until it is done. */
  onConfirm(): Promise<void>
}

/** Does what can't be taken back only after a question. */
export const ConfirmedButton = ({
  label,
  question,
  confirmText,
  describedBy,
  onConfirm,
}: ConfirmedButtonProps) => {
  const { t } = useTranslation()
  const [state, setState] = useState<'closed' | 'asking' | 'busy'>('closed')
  const close = () => setState('closed')
  const confirm = () => {
    setState('busy')
    void onConfirm().finally(close)
  }
  return (
    <>
      <Button
        $color="secondary"
        $size="small"
        aria-describedby={describedBy}
        onClick={() => setState('asking')}
      >
        {label}
      </Button>
      <ConfirmDialog
        open={state !== 'closed'}
        disabled={state === 'busy'}
        title={t(`${question}.title`)}
        description={t(`${question}.description`)}
        confirmButtonText={confirmText ?? t(`${question}.confirm`)}
        cancelButtonText={t('common:cancel')}
        onConfirm={confirm}
        onCancel={close}
        onClose={close}
      />
    </>
  )
}
