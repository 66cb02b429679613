import { useTranslation } from 'react-i18next'
import { useResendEmailVerification } from '#renderer/alerts'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useNavigationBlocker } from '#renderer/design-system/hooks'
import { LandingButton } from '#renderer/design-system/landing'
import { ErrorLandingPage } from '#renderer/design-system/screens'
import { useCurrentUserStore } from '#renderer/session'

/** Holds those who have yet to prove their address, until they have. */
export const EmailNotVerifiedPage = () => {
  const { t } = useTranslation()
  const email = useCurrentUserStore((state) => state.currentUser?.email ?? '')
  const isVerified = useCurrentUserStore((state) => state.isEmailVerified)
  const { handleResendVerification } = useResendEmailVerification()
  const { openDialog, handleCancel } = useNavigationBlocker({ shouldBlock: !isVerified, onConfirm() {} })

  return (
    <>
      <ErrorLandingPage
        title={t('common:account.isEmailVerified.page.title')}
        description={t('common:account.isEmailVerified.page.description', { email })}
      >
        <LandingButton startIcon="sync" onClick={handleResendVerification}>
          {t('common:account.isEmailVerified.resend')}
        </LandingButton>
      </ErrorLandingPage>
      <ConfirmDialog
        open={openDialog}
        title={t('common:account.isEmailVerified.title')}
        description={t('common:account.isEmailVerified.page.blocked', { email })}
        confirmButtonText={t('common:continue')}
        onConfirm={handleCancel}
      />
    </>
  )
}
