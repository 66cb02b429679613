import { UnsavedChangesDialog } from '#renderer/design-system/screens'
import { useEditProfileStore } from './edit-profile-store.ts'
import { editorBaseOf } from './editor-routes.ts'
import { isSaved, type SaveResult } from './editor-state.ts'

interface UnsavedProfileDialogProps {
  /** For pages that keep their edits to themselves until they are saved. */
  save?(): Promise<SaveResult>
  /** For pages without a save of their own: other pages of the same profile still have the edits. */
  asksOnlyOutside?: boolean
}

/** Asks before edits of a profile are lost. Every page of the editor has it once. */
export const UnsavedProfileDialog = ({
  save = useEditProfileStore.getState().saveChanges,
  asksOnlyOutside = false,
}: UnsavedProfileDialogProps) => {
  const hasChanges = useEditProfileStore((state) => state.hasChanges)
  const { discardChanges, setHasChanges } = useEditProfileStore.getState()
  return (
    <UnsavedChangesDialog
      hasChanges={hasChanges}
      setHasChanges={(isChanged) => (isChanged ? setHasChanges(true) : discardChanges())}
      mayPass={asksOnlyOutside ? (next, current) => editorBaseOf(next) === editorBaseOf(current) : undefined}
      onSave={async () => {
        const result = await save()
        if (!isSaved(result)) throw new Error(`The profile was not saved: ${result.resultType}`)
      }}
    />
  )
}
