import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useSearchParams } from 'react-router'
import { tellLanding, useAuthStore } from '#renderer/session'
import { takeFollowedLink } from './followed-link.ts'
import { SessionSplash } from './session-splash.tsx'
import { startWaiting, stopWaiting } from './waiting.ts'

/** Completes a sign-in with the code that it brought back; true when somebody is signed in then. */
const completeSignIn = async (code: string, state: string | null): Promise<boolean> => {
  const { isAuthenticated, loginFromCode, initializeFromStorage } = useAuthStore.getState()
  if (isAuthenticated) return true
  const { resultType } = await loginFromCode(code, state)
  if (resultType !== 'Ok') initializeFromStorage()
  return useAuthStore.getState().isAuthenticated
}

export const AuthCallbackPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const code = query.get('code')

  // biome-ignore lint/correctness/useExhaustiveDependencies: a code works once, so it is used once.
  useEffect(() => {
    const goOn = async () => {
      startWaiting()
      const isSignedIn = code !== null && (await completeSignIn(code, query.get('state')))
      if (!isSignedIn) stopWaiting()
      if (code && !isSignedIn) tellLanding('refused')
      // The same splash goes on until the account is there; only the landing is another picture.
      await navigate(isSignedIn ? (takeFollowedLink() ?? '/') : '/login', {
        replace: true,
        viewTransition: !isSignedIn,
      })
    }
    void goOn()
  }, [])

  return <SessionSplash text={t('common:authenticating')} refreshButton />
}
