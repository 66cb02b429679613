import { type RefObject, useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { goToEnd, isLetter } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

const isSent = (field: HTMLTextAreaElement): boolean =>
  field.value !== '' && field.value === useDesktopPanelStore.getState().sentText

const isCaretAtEnd = ({ selectionStart, value }: HTMLTextAreaElement): boolean =>
  selectionStart === value.length

/**
 * A text that was sent and stays, as "more friendly" for the next paragraph, makes room for another one: the caret stands
 * behind it when the field gets the keyboard, and a letter there begins the next text. Nothing is selected here, since on
 * some systems that ends what people have selected in their program.
 */
export const useSentText = (
  field: RefObject<HTMLTextAreaElement | null>,
): { onFocus(): void; onClick(): void } => {
  /** The keyboard came, and nothing was written or pressed since. */
  const hasJustCome = useRef(false)
  useEffect(() => {
    const follow = (event: KeyboardEvent) => {
      const { current } = field
      hasJustCome.current = false
      if (!current || document.activeElement !== current || !isLetter(event)) return
      // Whoever goes on with the text begins with a blank or a comma.
      if (!isSent(current) || !isCaretAtEnd(current) || !/[\p{L}\p{N}]/u.test(event.key)) return
      flushSync(() => useDesktopPanelStore.getState().setComposerText(''))
    }
    window.addEventListener('keydown', follow)
    return () => window.removeEventListener('keydown', follow)
  }, [field])

  const goBehindSent = () => {
    const { current } = field
    // What is selected already is about to be written over.
    if (current && isSent(current) && current.selectionStart === current.selectionEnd) goToEnd()
  }
  return {
    onFocus() {
      hasJustCome.current = true
      goBehindSent()
    },
    // The press that brings the keyboard sets the caret, too, maybe in the middle of the text. The next one is meant for it.
    onClick() {
      if (hasJustCome.current) goBehindSent()
      hasJustCome.current = false
    },
  }
}
