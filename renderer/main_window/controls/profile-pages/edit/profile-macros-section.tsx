import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'
import { styled } from 'styled-components'
import { MacroList } from '#renderer/controls/macros'
import {
  editorRoute,
  isSaved,
  UnsavedProfileDialog,
  useEditProfileStore,
} from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { StickyFooter } from '#renderer/design-system/layout'

/** At the lower edge, however few controls there are. */
const Footer = styled(StickyFooter)`
  margin-top: auto;
`

/** The controls of a profile, and what saves them. */
export const ProfileMacrosSection = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { profileId } = useParams()
  const macros = useEditProfileStore((state) => state.macros)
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
      <MacroList macros={macros} />
      <UnsavedProfileDialog />
      <Footer contentPosition="center" $visuallyHide={isFinished}>
        <Button $size="large" startIcon="save" onClick={() => void save()}>
          {t('common:profileEditor.save')}
        </Button>
      </Footer>
    </>
  )
}
