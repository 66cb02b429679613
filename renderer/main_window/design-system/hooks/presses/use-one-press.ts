import { useLayoutEffect } from 'react'
import { ignoreSecondPress } from './ignore-second-press.ts'

/**
 * Keeps the second press of a double click from what comes under the pointer when the component appears, shows
 * something else, or goes.
 */
export const useOnePress = (shown?: unknown): void => {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it begins anew with what is shown
  useLayoutEffect(() => {
    ignoreSecondPress()
    return () => ignoreSecondPress()
  }, [shown])
}
