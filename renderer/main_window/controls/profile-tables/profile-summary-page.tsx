import { useTranslation } from 'react-i18next'
import { UnsavedProfileDialog } from '#renderer/controls/profile-editor'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { ProfileSummary } from './profile-summary.tsx'

export const ProfileSummaryPage = () => {
  const { t } = useTranslation()
  return (
    <ToolbarPage>
      <PageWrapper
        title={t('common:profileOptions.summary')}
        description={t('common:profileOptions.summaryDescription')}
      />
      <ProfileSummary />
      <UnsavedProfileDialog asksOnlyOutside />
    </ToolbarPage>
  )
}
