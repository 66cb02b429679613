import { SmallWindow } from '#renderer/testing'
import { LoginPage } from './login-page.tsx'
import { SignInLoadFailureNotice } from './sign-in-load-failure-notice.tsx'

const links = { signInUrl: '#', signUpUrl: '#', showLoading() {}, onExternalNavigation() {} }

export const AfterAFailure = () => (
  <SmallWindow $fitsContent>
    <LoginPage
      {...links}
      isExperimentalDevice
      isLoading={false}
      notice={<SignInLoadFailureNotice failure={{ host: 'id.norvanta.example', reason: 'certificate' }} />}
    />
  </SmallWindow>
)

export const OnTheWay = () => (
  <SmallWindow $fitsContent>
    <LoginPage {...links} isLoading />
  </SmallWindow>
)
