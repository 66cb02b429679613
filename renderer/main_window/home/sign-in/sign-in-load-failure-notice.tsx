import { useTranslation } from 'react-i18next'
import { Notice } from '#renderer/design-system'
import type { SignInLoadFailure } from '#shared/ipc'

export const SignInLoadFailureNotice = ({ failure }: { failure: SignInLoadFailure }) => {
  const { t } = useTranslation()
  return (
    <Notice color="error" title={t('common:login.loadFailure.title')}>
      {t(`common:login.loadFailure.${failure.reason}`, { host: failure.host })}
    </Notice>
  )
}
