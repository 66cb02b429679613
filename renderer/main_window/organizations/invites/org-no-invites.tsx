import { useTranslation } from 'react-i18next'
import { EmptyState } from '#renderer/design-system/cards'
import { OrgInviteButton } from './org-invite-button.tsx'

/** Where nobody stands, there may be somebody to invite. */
export const OrgNoInvites = ({ isSearch = false }: { isSearch?: boolean }) => {
  const { t } = useTranslation()
  return (
    <EmptyState
      as="h2"
      icon="orgCompany"
      iconSize={72}
      title={t(isSearch ? 'common:noResultsSearch' : 'common:organization.invite.noInvites.title')}
      description={isSearch ? undefined : t('common:organization.invite.noInvites.description')}
    >
      <OrgInviteButton />
    </EmptyState>
  )
}
