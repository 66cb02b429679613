import { createContext, useContext, useEffect } from 'react'

/**
 * Tells the window around a composer that something floats above it. The panel's window lets the pointer through
 * where nothing is drawn, and has to take it everywhere as long.
 */
export const FloatingContext = createContext<(isOpen: boolean) => void>(() => {})

/** While something floats above the composer, the whole window has to take the pointer. */
export const useSolidWindow = (isOpen: boolean): void => {
  const tellWindow = useContext(FloatingContext)
  useEffect(() => {
    if (!isOpen) return
    tellWindow(true)
    return () => tellWindow(false)
  }, [isOpen, tellWindow])
}
