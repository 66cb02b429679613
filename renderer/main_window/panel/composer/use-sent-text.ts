import { type RefObject, useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { isLetter } from '../focus/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

const isSent = (field: HTMLTextAreaElement): boolean =>
  field.value !== '' && field.value === useDesktopPanelStore.getState().sentText

const isCaretAtEnd = ({ selectionStart, value }: HTMLTextAreaElement): boolean =>
  selectionStart === value.length

/**
 * A sent text stays to be sent again, and makes room for the next one: it is selected when the field gets the
 * keyboard, and a letter right after it begins another text. Where the person's selection in their program is
 * needed, nothing may be selected here, since on some systems that ends theirs.
 */
export const useSentText = (
  field: RefObject<HTMLTextAreaElement | null>,
  needsSelection: boolean,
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
      if (needsSelection) flushSync(() => useDesktopPanelStore.getState().setComposerText(''))
      else current.select()
    }
    window.addEventListener('keydown', follow)
    return () => window.removeEventListener('keydown', follow)
  }, [field, needsSelection])

  const selectSent = () => {
    const { current } = field
    if (current && !needsSelection && isSent(current)) current.select()
  }
  return {
    onFocus() {
      hasJustCome.current = true
      selectSent()
    },
    // The press that brings the keyboard also sets the caret, which would undo the selection.
    onClick() {
      if (hasJustCome.current && field.current?.selectionStart === field.current?.selectionEnd) selectSent()
      hasJustCome.current = false
    },
  }
}
