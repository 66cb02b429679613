import { useLayoutEffect } from 'react'
import { latestPress } from './follow-presses.ts'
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

/** The first choice of a list lies further from the press that opens it. */
const REACH_PX = 20

/**
 * The same for what opens above the page, whose edge lies close to the pointer: a hand that trembles would close it again
 * with its second press.
 */
export const useOnePressToOpen = (): void =>
  useLayoutEffect(() => {
    ignoreSecondPress(latestPress(), REACH_PX)
    return () => ignoreSecondPress()
  }, [])
