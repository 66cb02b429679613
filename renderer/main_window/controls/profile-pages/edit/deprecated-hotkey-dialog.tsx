import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import {
  editorRoute,
  isDeprecatedButton,
  isSaved,
  useEditProfileStore,
} from '#renderer/controls/profile-editor'
import { ConfirmDialog } from '#renderer/design-system/dialogs'

/** Brings quick action buttons of older profiles to the form of today: inputs of macros name them. */
export const DeprecatedHotkeyDialog = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const isOpen = useEditProfileStore((state) => state.isDeprecatedHotkey)
  const [isConverting, setIsConverting] = useState(false)
  const text = (name: string) => t(`common:profileEditor.update.${name}`)

  const convert = async () => {
    if (isConverting) return
    setIsConverting(true)
    const editor = () => useEditProfileStore.getState()
    for (const button of editor().hotkeys.filter(isDeprecatedButton))
      editor().updateDeprecatedHotkey(button, editor().macros)
    editor().setHasChanges(true)
    const result = await editor().saveChanges()
    editor().setIsDeprecatedHotkey(false)
    setIsConverting(false)
    if (isSaved(result)) void navigate(editorRoute(editor().id), { replace: true })
  }
  return (
    <ConfirmDialog
      open={isOpen}
      title={text('title')}
      description={text('description')}
      confirmButtonText={text('confirm')}
      disabled={isConverting}
      onConfirm={() => void convert()}
      onClose={() => void convert()}
    >
      {text('text')}
    </ConfirmDialog>
  )
}
