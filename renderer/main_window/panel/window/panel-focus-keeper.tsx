import { type RefObject, useEffect } from 'react'
import { useDesktopPanelStore } from '../store/index.ts'
import { focusWhereNeeded } from './waiting-card.ts'

interface PanelFocusKeeperProps {
  /** The button that collapses the open panel. */
  panelRef: RefObject<HTMLButtonElement | null>
  /** The button that opens it again. */
  toggleButtonRef: RefObject<HTMLButtonElement | null>
}

/** Keeps the keyboard in the panel when it opens, with its field ready to write in or on a question that waits, and when it folds up. */
export const PanelFocusKeeper = ({ panelRef, toggleButtonRef }: PanelFocusKeeperProps) => {
  const isOpen = useDesktopPanelStore((state) => state.isOpen)
  useEffect(() => {
    if (isOpen) focusWhereNeeded()
    // There is no field while a device that the panel controls is out of reach.
    const isPlaced = isOpen && document.activeElement !== document.body
    const button = isOpen ? panelRef : toggleButtonRef
    if (!isPlaced) button.current?.focus()
  }, [isOpen, panelRef, toggleButtonRef])
  return null
}
