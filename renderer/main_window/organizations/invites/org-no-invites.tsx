import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'

/** In the place of a list in which nobody stands. The button that invites people is in the page's header. */
export const OrgNoInvites = ({ isSearch = false }: { isSearch?: boolean }) => {
  const { t } = useTranslation()
  return (
    <EmptyState
      as="h2"
      icon="orgCompany"
      iconSize={72}
      title={t(isSearch ? 'common:noResultsSearch' : 'common:organization.invite.noInvites.title')}
      description={isSearch ? undefined : t('common:organization.invite.noInvites.description')}
    />
  )
}
