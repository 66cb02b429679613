import { LoadingScreen, SpacedProgress, SplashScreen } from '#renderer/design-system/waiting'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

export const Loading = () => (
  <SmallWindow>
    <LoadingScreen />
  </SmallWindow>
)

export const Progress = () => <SpacedProgress />

export const Splash = () => {
  const { sentence } = useSampleTexts()
  return (
    <SmallWindow>
      <SplashScreen text={sentence} refreshButton onSignOut={() => {}} />
    </SmallWindow>
  )
}
