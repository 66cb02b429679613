import { useLocation } from 'react-router'
import { useOnePress } from '#renderer/design-system/hooks'

/** Keeps the second press of a double click on a link from reaching what the next page has in its place. */
export const useOnePressForAPage = (): void => useOnePress(useLocation().pathname)
