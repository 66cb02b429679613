import { LoadingScreen, SpacedProgress, SplashScreen } from '#renderer/design-system/waiting'
import { useSampleTexts } from '#renderer/testing'

export const Loading = () => <LoadingScreen />

export const Progress = () => <SpacedProgress />

export const Splash = () => {
  const { sentence } = useSampleTexts()
  return <SplashScreen text={sentence} refreshButton onSignOut={() => {}} />
}
