import { useTranslation } from 'react-i18next'
import { BannerCard } from '#renderer/design-system/notices'
import type { SignInLoadFailure } from '#shared/ipc'

export const SignInLoadFailureNotice = ({ failure }: { failure: SignInLoadFailure }) => {
  const { t } = useTranslation()
  return (
    <BannerCard
      role="alert"
      color="error"
      icon="connectionOffline"
      title={t('common:login.loadFailure.title')}
      subtitle={t(`common:login.loadFailure.${failure.reason}`, { host: failure.host })}
    />
  )
}
