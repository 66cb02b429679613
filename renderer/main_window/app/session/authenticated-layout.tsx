import { useTranslation } from 'react-i18next'
import { SplashScreen, TitleBar } from '#renderer/design-system'
import { storedRefreshToken } from '#renderer/session'
import { PageSplash } from '../page-splash.tsx'
import { WindowFrame } from '../window-frame.tsx'
import { AuthLifecycle } from './auth-lifecycle.ts'
import { TokenRefresher } from './token-refresher.ts'
import { useSessionGuard } from './use-session-guard.ts'

/** What stands in the window until it is known who uses it. */
const Waiting = () => {
  const { t } = useTranslation()
  // With nobody signed in the landing is next: no word of authenticating flashes by before it.
  if (!storedRefreshToken()) return <PageSplash />
  return (
    <>
      <TitleBar />
      <SplashScreen text={t('common:authenticating')} refreshButton />
    </>
  )
}

/** Around every page that belongs to an account. */
export const AuthenticatedLayout = ({ authRedirect = '../login' }: { authRedirect?: string }) => {
  const { isAuthenticated } = useSessionGuard(authRedirect)
  return (
    <>
      <AuthLifecycle />
      {isAuthenticated && <TokenRefresher />}
      {isAuthenticated ? <WindowFrame /> : <Waiting />}
    </>
  )
}
