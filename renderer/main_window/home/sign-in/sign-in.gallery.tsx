import { SmallWindow } from '#renderer/testing'
import { LoginPage } from './login-page.tsx'
import { SignInLoadFailureNotice } from './sign-in-load-failure-notice.tsx'

const links = { signInUrl: '#', signUpUrl: '#', showLoading() {}, onExternalNavigation() {} }

export const AfterAFailure = () => (
  <SmallWindow $fitsContent style={{ padding: '2rem' }}>
    <LoginPage
      {...links}
      isExperimentalDevice
      isLoading={false}
      notice={<SignInLoadFailureNotice failure={{ host: 'id.norvanta.example', reason: 'certificate' }} />}
    />
  </SmallWindow>
)

export const OnTheWay = () => (
  <SmallWindow $fitsContent style={{ padding: '2rem' }}>
    <LoginPage {...links} isLoading />
  </SmallWindow>
)
