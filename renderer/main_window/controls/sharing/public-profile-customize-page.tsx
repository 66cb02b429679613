import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { editorRoute, useEditProfileStore } from '#renderer/controls/profile-editor'
import { Button } from '#renderer/design-system/buttons'
import { PageWrapper } from '#renderer/design-system/headings'
import { EmptyContent } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { ProfilePreview } from './profile-preview.tsx'
import { useLoadedPreview } from './use-loaded-preview.ts'

/** Somebody else's app controls, before they are taken over. */
export const PublicProfileCustomizePage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { shareCode, failure, tryAgain } = useLoadedPreview()
  const { name, description, isLoading, originalProfile } = useEditProfileStore()

  const customize = () => {
    const editor = useEditProfileStore.getState()
    const { originalProfile: original } = editor
    if (!original) return
    const origin = shareCode ? original.originatedByProfileId : original.id
    // Whoever has one of this name would only learn of it when they save.
    editor.updateProfileState(
      editor.getClonedProfile(original, origin, editor.getPublicProfileNameIfDuplicate()),
    )
    editor.resetPreviewStatus()
    editor.setHasChanges(shareCode !== undefined)
    void navigate(editorRoute(null))
  }

  if (failure)
    return (
      <ToolbarPage>
        <PageWrapper title={t('common:profile.title')} />
        <EmptyContent role="alert">
          {t(`common:profile.${failure === 'refused' ? 'previewLoadError' : 'previewOffline'}`)}
        </EmptyContent>
        {failure === 'unreachable' && (
          <Button $color="secondary" onClick={tryAgain}>
            {t('common:reload')}
          </Button>
        )}
      </ToolbarPage>
    )
  return (
    <ToolbarPage loading={isLoading || !originalProfile}>
      <PageWrapper title={name} description={description}>
        <Button startIcon="plus" onClick={customize}>
          {t('common:profileSharing.customize')}
        </Button>
      </PageWrapper>
      <ProfilePreview isFromStranger={shareCode !== undefined} />
    </ToolbarPage>
  )
}
