import { useCallback, useEffect, useState } from 'react'
import { invokeFromRenderer } from '#renderer/messaging'
import { type LandingWord, takeLandingWord } from '#renderer/session'
import type { SignInLoadFailure } from '#shared/ipc'
import { getSystemLocales, i18n } from '#shared/localization'

/** What went wrong for the last visitor, if anything. */
export type SignInProblem = SignInLoadFailure | LandingWord | null

const takeProblem = async (): Promise<SignInProblem> => {
  const word = takeLandingWord()
  // Without an answer there is nothing to explain.
  const failure = await invokeFromRenderer('shell-take-sign-in-failure').catch(() => null)
  return failure ?? word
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
