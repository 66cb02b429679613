import { useTranslation } from 'react-i18next'
import { UnsavedProfileDialog } from '#renderer/controls/profile-editor'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { ProfileShareManager } from './profile-share-manager.tsx'

export const ShareProfilePage = () => {
  const { t } = useTranslation()
  return (
    <ToolbarPage>
      <PageWrapper
        title={t('common:profileSharing.title')}
        description={t('common:profileSharing.description')}
      />
      <ProfileShareManager />
      <UnsavedProfileDialog asksOnlyOutside />
    </ToolbarPage>
  )
}
