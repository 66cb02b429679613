import { useEffect, useState } from 'react'
import { invokeFromRenderer } from '#renderer/messaging'

/** A selection that grows in the panel is over by then. */
const SETTLED_MS = 250

interface TextAtHand {
  readonly source: 'selected' | 'copied'
  readonly text: string
}

/** Nothing when the program in front doesn't tell what is selected in it: that shows only once it copies. */
const findText = async (): Promise<TextAtHand | null> => {
  const selected = await invokeFromRenderer('accessibility-selected-text')
  if (selected === null) return null
  if (selected) return { source: 'selected', text: selected }
  const copied = (await invokeFromRenderer('computer-read-text')).trim()
  return copied ? { source: 'copied', text: copied } : null
}

/** The text that a task would work on now. It is known while the panel has the keyboard, just before people ask. */
export const useTextAtHand = (): TextAtHand | null => {
  const [found, setFound] = useState<TextAtHand | null>(null)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    let latest = 0
    const look = async () => {
      const turn = ++latest
      const text = document.hasFocus() ? await findText().catch(() => null) : null
      if (turn === latest) setFound(text)
    }
    // Selecting something in the panel may end the selection in the program.
    const lookSoon = () => {
      clearTimeout(timer)
      timer = setTimeout(look, SETTLED_MS)
    }
    void look()
    window.addEventListener('focus', look)
    window.addEventListener('blur', look)
    document.addEventListener('selectionchange', lookSoon)
    return () => {
      latest = -1
      clearTimeout(timer)
      window.removeEventListener('focus', look)
      window.removeEventListener('blur', look)
      document.removeEventListener('selectionchange', lookSoon)
    }
  }, [])
  return found
}
