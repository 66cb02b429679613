import { useEffect } from 'react'
import { useTourStore } from '#renderer/tour'
import { useDesktopPanelStore } from '../store/index.ts'

/**
 * Takes the composer back to the mode from before a tour, which may have chosen others. A text that somebody has begun
 * in one of these keeps it.
 */
export const useModeAfterTour = (): void => {
  const tourKey = useTourStore((state) => state.tourKey)
  useEffect(() => {
    if (!tourKey) return
    const { steps } = useTourStore.getState()
    const before = useDesktopPanelStore.getState().panelMode
    return () => {
      const { panelMode, composerText, sentText, setPanelMode } = useDesktopPanelStore.getState()
      const isOfTour = steps.some(({ requiredState }) => requiredState === `modeSelector:${panelMode}`)
      if (isOfTour && (!composerText.trim() || composerText === sentText)) setPanelMode(before)
    }
  }, [tourKey])
}
