import { useOnePressToOpen } from '../hooks/index.ts'

/** Stands in whatever opens above the page, and keeps the second press of a double click from closing it again. */
export const OnePress = () => {
  useOnePressToOpen()
  return null
}
