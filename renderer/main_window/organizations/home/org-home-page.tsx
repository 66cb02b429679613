import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { useCurrentOrganization } from '#renderer/session'
import { OrgPage } from '../frame/org-page.tsx'
import { OrgFeatureCards } from './org-feature-cards.tsx'
import { orgPath } from './org-path.ts'

/** The first page of an organization. */
export const OrgHomePage = () => {
  const { t } = useTranslation()
  const { currentOrg } = useCurrentOrganization()
  const hasResources = currentOrg?.customResourcesMarkdown || currentOrg?.managedResourcesMarkdown
  return (
    <OrgPage
      title={t('common:organization.title')}
      headerContent={
        hasResources && (
          <EasyButton startIcon="library" to={orgPath(currentOrg.id, 'documentation')}>
            {t('common:resources.title')}
          </EasyButton>
        )
      }
    >
      <OrgFeatureCards />
    </OrgPage>
  )
}
