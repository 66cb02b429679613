import { useTranslation } from 'react-i18next'
import { editorRoute } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { Button } from '#renderer/design-system/buttons'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { ActionRow } from '#renderer/design-system/rows'
import { getRoute } from '#renderer/navigation'

/** The app controls of the account. */
export const ProfilesPage = () => {
  const { t } = useTranslation()
  const profiles = useProfilesStore((state) => state.profiles)
  return (
    <ToolbarPage>
      <PageWrapper title={t('common:profile.title')}>
        <Button to={editorRoute(null)} startIcon="plus">
          {t('common:profile.newName')}
        </Button>
      </PageWrapper>
      {profiles.map(({ id, name, description }) => (
        <ActionRow key={id} title={name} description={description} href={getRoute(editorRoute(id))} />
      ))}
    </ToolbarPage>
  )
}
