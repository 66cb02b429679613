import { useLayoutEffect } from 'react'
import { useLocation } from 'react-router'
import { ignoreSecondPress } from '#renderer/design-system/hooks'

/** Keeps the second press of a double click on a link from reaching what the next page has in its place. */
export const useOnePressForAPage = (): void => {
  const { pathname } = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page begins with it
  useLayoutEffect(() => ignoreSecondPress(), [pathname])
}
