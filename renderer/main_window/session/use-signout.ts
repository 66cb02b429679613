import { useCallback, useState } from 'react'
import { useAuthStore } from './auth-store.ts'
import { tellLanding } from './landing-word.ts'
import { leaveAccount } from './sign-out-steps.ts'
import { startOver } from './start-over.ts'

const clearAndReload = (): void => {
  useAuthStore.getState().logout()
  startOver('/login')
}

const signout = async (): Promise<void> => {
  console.info('signout')
  const { handleIsLoading } = useAuthStore.getState()
  handleIsLoading(true)
  const word = await leaveAccount()
  clearAndReload()
  if (word) tellLanding(word)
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
