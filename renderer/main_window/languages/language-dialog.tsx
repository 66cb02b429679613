import { lazy, Suspense, useState } from 'react'
import type { LocalizationEditDialogProps } from './localization-edit-dialog.tsx'

const Dialog = lazy(async () => ({
  default: (await import('./localization-edit-dialog.tsx')).LocalizationEditDialog,
}))

/** The dialog of the languages, which is loaded when somebody opens it. */
export const LanguageDialog = (props: LocalizationEditDialogProps) => {
  const [isWanted, setIsWanted] = useState(false)
  if (props.open && !isWanted) setIsWanted(true)
  if (!isWanted) return null
  return (
    <Suspense fallback={null}>
      <Dialog {...props} />
    </Suspense>
  )
}
