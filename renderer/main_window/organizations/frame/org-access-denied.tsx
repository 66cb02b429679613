import { useTranslation } from 'react-i18next'
import { EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'

/** In the place of what a member may not see. */
export const OrgAccessDenied = () => {
  const { t } = useTranslation()
  return (
    <EmptyState
      as="h2"
      icon="cancel"
      iconSize={72}
      title={t('common:organization.projects.accessDenied.title')}
      description={t('common:organization.noAccess.description')}
    >
      <EasyButton startIcon="back" to="/">
        {t('common:back')}
      </EasyButton>
    </EmptyState>
  )
}
