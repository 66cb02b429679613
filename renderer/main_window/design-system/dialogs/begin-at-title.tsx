import { useEffect, useState } from 'react'
import { focusTitle } from '../hooks/index.ts'
import { VisuallyHidden } from '../type/index.ts'

/**
 * Gives the keyboard to the title of a long dialog unless a field inside wants it: on the dialog itself a screen reader
 * would read out all that it holds, at one go. It stands behind everything else in the dialog, and tells the title to
 * readers that take such a move for none.
 */
export const BeginAtTitle = ({ titleId }: { titleId: string }) => {
  const [told, setTold] = useState('')
  useEffect(() => {
    const title = document.getElementById(titleId)
    if (!title || title.closest('[role="dialog"]')?.contains(document.activeElement)) return
    focusTitle(title)
    setTold(title.textContent ?? '')
  }, [titleId])
  return <VisuallyHidden role="status">{told}</VisuallyHidden>
}
