import { useEffect } from 'react'
import { type NavigateFunction, useNavigate } from 'react-router'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { type RequiredState, useTourStore } from '#renderer/tour'

/** How the main window gets to what a step is about. */
const effects: Readonly<Partial<Record<RequiredState, (navigate: NavigateFunction) => unknown>>> = {
  'extensions:open': (navigate) => navigate('/extensions'),
  'features:open': (navigate) => navigate('/extensions/features'),
  'camera:settings': (navigate) => navigate('/settings', { state: { scrollToSection: 'camera' } }),
}

/** Only from here: a program that people dictate into keeps the keyboard. The page alone can be wrong about that. */
const passKeyboardOn = async () => {
  if (await invokeFromRenderer('shell-is-focused').catch(() => false)) sendFromRenderer('panel-focus')
}

/** Takes the main window to each step of a tour that it shows, and hands the keyboard on to the panel for the others. */
export const useMainTourNavigation = (): void => {
  const navigate = useNavigate()
  const step = useTourStore(({ steps, stepIndex }) => steps[stepIndex])
  useEffect(() => {
    if (!step) return
    if (step.targetWindow === 'panel') {
      void passKeyboardOn()
      return
    }
    if (!document.hasFocus()) sendFromRenderer('shell-show-route')
    if (step.requiredState) effects[step.requiredState]?.(navigate)
  }, [step, navigate])
}
