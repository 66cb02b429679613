import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { styled } from 'styled-components'
import { LandingBase } from '#renderer/design-system/landing'
import { PageFooter } from '#renderer/design-system/navigation'
import { BannerCard } from '#renderer/design-system/notices'
import { FlexToolbarPageContainer } from '#renderer/design-system/page'
import { LanguageDialog } from '#renderer/languages'
import { EXTERNAL_NAVIGATION_LASTS_MS, markExternalNavigationPending } from '#renderer/navigation'
import { type LandingWord, storedRefreshToken } from '#renderer/session'
import { DefaultDisplayLocale, getClosestDisplayLocale } from '#shared/localization'
import { LoginPage } from './login-page.tsx'
import { signInLinks } from './sign-in-links.ts'
import { SignInLoadFailureNotice } from './sign-in-load-failure-notice.tsx'
import { useArrival } from './use-arrival.ts'

const Page = styled(LandingBase)`
  flex: 1;
  gap: 2rem;
`

const Middle = styled.div`
  display: flex;
  flex: 1;
  align-items: center;
  justify-content: center;
  padding: 2rem 2rem 0;
`

const words: Readonly<Record<LandingWord, string>> = {
  refused: 'common:login.error',
  'device-kept': 'common:device.error.deleteLong',
}

const Landing = () => {
  const { t, i18n } = useTranslation()
  const { problem, askAgain, isLanguageMissing, forgetLanguage } = useArrival()
  const [isLoading, setIsLoading] = useState(false)
  const links = signInLinks(getClosestDisplayLocale(i18n.language) ?? DefaultDisplayLocale)

  // The window may never leave, as the page opened elsewhere or nothing answered, or it comes back.
  useEffect(() => {
    if (!isLoading) return
    const offerAgain = () => {
      setIsLoading(false)
      void askAgain()
    }
    const timer = setTimeout(offerAgain, EXTERNAL_NAVIGATION_LASTS_MS)
    window.addEventListener('pageshow', offerAgain)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('pageshow', offerAgain)
    }
  }, [isLoading, askAgain])

  const notice =
    typeof problem === 'string' ? (
      <BannerCard role="alert" color="error" icon="warning" title={t(words[problem])} />
    ) : (
      problem && <SignInLoadFailureNotice failure={problem} />
    )

  return (
    <FlexToolbarPageContainer>
      <Page>
        <Middle>
          <LoginPage
            {...links}
            notice={notice}
            isLoading={isLoading}
            showLoading={() => setIsLoading(true)}
            onExternalNavigation={markExternalNavigationPending}
          />
        </Middle>
        <PageFooter variant="transparent" />
      </Page>
      <LanguageDialog
        open={isLanguageMissing}
        description={t('common:localization.newUserDescription')}
        onClose={forgetLanguage}
      />
    </FlexToolbarPageContainer>
  )
}

/** Where the window stands while nobody is signed in. */
export const SignInLandingPage = () => {
  // A link from outside can lead here too, and arriving ends whatever session is stored.
  const [isSignedIn] = useState(() => storedRefreshToken() !== null)
  return isSignedIn ? <Navigate to="/" replace /> : <Landing />
}
