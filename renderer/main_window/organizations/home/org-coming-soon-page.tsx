import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'
import { useCurrentOrganization } from '#renderer/session'
import { OrgPage } from '../frame/org-page.tsx'

/** Where links lead to whose pages this version doesn't have. */
export const OrgComingSoonPage = () => {
  const { t } = useTranslation()
  const { currentOrg } = useCurrentOrganization()
  return (
    <OrgPage title={currentOrg?.name ?? ''}>
      <EmptyState as="p" icon="orgCompany" iconSize={72} title={t('common:time.soon')} />
    </OrgPage>
  )
}
