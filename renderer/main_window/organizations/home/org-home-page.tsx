import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { useCurrentOrganization } from '#renderer/session'
import { OrgPage } from '../frame/org-page.tsx'
import { LeaveButton } from './leave-button.tsx'
import { OrgFeatureCards } from './org-feature-cards.tsx'
import { useOrgPath } from './use-org-path.ts'

const End = styled.div`
  margin-top: 1rem;
`

/** The first page of an organization. */
export const OrgHomePage = () => {
  const { t } = useTranslation()
  const orgPath = useOrgPath()
  const { currentOrg, membership } = useCurrentOrganization()
  const hasResources = currentOrg?.customResourcesMarkdown || currentOrg?.managedResourcesMarkdown
  return (
    <OrgPage
      title={currentOrg?.name ?? t('common:organization.title')}
      headerContent={
        hasResources && (
          <EasyButton startIcon="library" to={orgPath('documentation')}>
            {t('common:resources.title')}
          </EasyButton>
        )
      }
    >
      <OrgFeatureCards />
      {membership && (
        <End>
          <LeaveButton membership={membership} />
        </End>
      )}
    </OrgPage>
  )
}
