import { useCallback, useState } from 'react'
import { useAuthStore } from './auth-store.ts'
import { type LandingWord, tellLanding } from './landing-word.ts'
import { leaveAccount } from './sign-out-steps.ts'
import { startOver } from './start-over.ts'

const leaveWindow = (word?: LandingWord): void => {
  useAuthStore.getState().logout()
  if (word) tellLanding(word)
  startOver('/login')
}

const clearAndReload = (): void => leaveWindow()

const signout = async (): Promise<void> => {
  console.info('signout')
  const { handleIsLoading } = useAuthStore.getState()
  handleIsLoading(true)
  leaveWindow(await leaveAccount())
}

/** Signing out, and whether the person is being asked if they mean it. */
export const useSignout = () => {
  const [isSignOutConfirmationVisible, setIsVisible] = useState(false)
  return {
    signout: useCallback(() => {
      setIsVisible(false)
      return signout()
    }, []),
    clearAndReload,
    isSignOutConfirmationVisible,
    showSignoutConfirmation: useCallback(() => setIsVisible(true), []),
    hideSignoutConfirmation: useCallback(() => setIsVisible(false), []),
  }
}
