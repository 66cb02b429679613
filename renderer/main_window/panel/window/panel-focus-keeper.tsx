import { type RefObject, useEffect } from 'react'
import { useDesktopPanelStore } from '../store/index.ts'

interface PanelFocusKeeperProps {
  /** The button that collapses the open panel. */
  panelRef: RefObject<HTMLButtonElement | null>
  /** The button that opens it again. */
  toggleButtonRef: RefObject<HTMLButtonElement | null>
}

/** Keeps the keyboard's place in the panel when one of the two buttons takes the place of the other. */
export const PanelFocusKeeper = ({ panelRef, toggleButtonRef }: PanelFocusKeeperProps) => {
  const isOpen = useDesktopPanelStore((state) => state.isOpen)
  useEffect(() => {
    const button = isOpen ? panelRef : toggleButtonRef
    button.current?.focus()
  }, [isOpen, panelRef, toggleButtonRef])
  return null
}
