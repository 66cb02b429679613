import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'
import { styled } from 'styled-components'
import {
  editorRoute,
  isSaved,
  UnsavedProfileDialog,
  useEditProfileStore,
} from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { StickyFooter } from '#renderer/design-system/layout'

import { DeprecatedHotkeyDialog } from './deprecated-hotkey-dialog.tsx'
import { MacroEditor } from './macro-editor.tsx'

/** At the lower edge, however few controls there are. */
const Footer = styled(StickyFooter)`
  margin-top: auto;

  & > button {
    width: auto;
    min-width: min(18rem, 100%);
  }
`

/** The controls of a profile, and what saves them. */
export const ProfileMacrosSection = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { profileId } = useParams()
  const isPreview = useEditProfileStore((state) => state.isPreview)
  // A new profile can always be saved: a copy of somebody else's may be wanted as it is.
  const isFinished = useEditProfileStore(({ id, hasChanges }) => id !== undefined && !hasChanges)

  const save = async () => {
    const result = await useEditProfileStore.getState().saveChanges()
    const { id, hasChanges } = useEditProfileStore.getState()
    if (isSaved(result) && id && id !== profileId && !hasChanges)
      void navigate(editorRoute(id), { replace: true })
  }
  return (
    <>
      <MacroEditor disabled={isPreview} />
      <DeprecatedHotkeyDialog />
      <UnsavedProfileDialog />
      <Footer contentPosition="center" $visuallyHide={isFinished}>
        <Button $size="large" startIcon="save" onClick={() => void save()}>
          {t('common:profileEditor.save')}
        </Button>
      </Footer>
    </>
  )
}
