import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { Button } from '#renderer/design-system/buttons'
import { useCurrentUserStore } from '#renderer/session'
import { useAlertsStore } from './alerts-store.ts'
import { useResendEmailVerification } from './use-resend-email-verification.ts'

const ID = 'emailVerification'

const ResendButton = () => {
  const { t } = useTranslation()
  const { handleResendVerification } = useResendEmailVerification()
  return (
    <Button $size="small" onClick={handleResendVerification}>
      {t('common:account.isEmailVerified.resend')}
    </Button>
  )
}

/** Keeps the banner that asks for the account's address to be verified, except on the page about just that. */
export const EmailVerificationBanner = () => {
  const { t } = useTranslation()
  const isOwnPage = useLocation().pathname.includes('/email-not-verified')
  // Until the account is known, nothing is missing.
  const isMissing = useCurrentUserStore(({ currentUser, isEmailVerified }) => currentUser && !isEmailVerified)

  useEffect(() => {
    const { addBanner, removeBanner } = useAlertsStore.getState()
    if (!isMissing || isOwnPage) removeBanner(ID)
    else
      addBanner({
        id: ID,
        icon: 'orgInvite',
        color: 'warning',
        title: t('common:account.isEmailVerified.title'),
        subtitle: t('common:account.isEmailVerified.description'),
        children: <ResendButton />,
      })
  }, [isMissing, isOwnPage, t])
  return null
}
