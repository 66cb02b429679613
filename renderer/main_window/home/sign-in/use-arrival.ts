import { useCallback, useEffect, useState } from 'react'
import { invokeFromRenderer } from '#renderer/messaging'
import { takeSignInFailed } from '#renderer/session'
import type { SignInLoadFailure } from '#shared/ipc'
import { getSystemLocales, i18n } from '#shared/localization'

/** What kept the last visitor from signing in, if anything. */
export type SignInProblem = SignInLoadFailure | 'refused' | null

const takeProblem = async (): Promise<SignInProblem> => {
  const refused = takeSignInFailed()
  // Without an answer there is nothing to explain.
  const failure = await invokeFromRenderer('shell-take-sign-in-failure').catch(() => null)
  return failure ?? (refused ? 'refused' : null)
}

/**
 * Prepares the window for whoever comes next: the system's language, word of the last failure, and
 * nothing left of an earlier session. Each step waits for the one before, or a late change of language
 * would write to the storage that was just emptied.
 */
export const useArrival = () => {
  const [problem, setProblem] = useState<SignInProblem>(null)

  useEffect(() => {
    let isHere = true
    const arrive = async () => {
      const { displayLocale } = getSystemLocales(navigator.language)
      if (displayLocale) await i18n.changeLanguage(displayLocale)
      const found = await takeProblem()
      // Somebody may have signed in meanwhile; that session isn't ours to clear.
      if (!isHere) return
      setProblem(found)
      localStorage.clear()
    }
    void arrive()
    return () => {
      isHere = false
    }
  }, [])

  const askAgain = useCallback(async () => setProblem(await takeProblem()), [])
  return { problem, askAgain }
}
