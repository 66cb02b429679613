import { isEqual } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { pressesOf } from '#renderer/controls/commands'
import { isLandingDevice } from '#renderer/controls/landing'
import { invokeFromRenderer, requestTo, useAnswer } from '#renderer/messaging'
import { beginningOf } from './phrases.ts'

/** Pages of the cloud follow each other there, and none of them tells when it is shown. */
const LOOK_MS = 1000

/** Whether somebody has yet to accept new terms. Until it is known nobody does. */
export const useAwaitsTerms = (): boolean =>
  useAnswer('output-terms-changed', requestTo('output-awaits-terms')) ?? false

/**
 * While somebody has yet to sign in, or to accept new terms, only known phrases are heard. The names of what can be
 * pressed in the main window have to be among them. Null at all other times.
 */
export const useFormPresses = (): readonly string[] | null => {
  const isAtLanding = useCurrentDeviceStore(({ id }) => isLandingDevice(id))
  const awaitsTerms = useAwaitsTerms()
  const isFormOpen = isAtLanding || awaitsTerms
  const [presses, setPresses] = useState<readonly string[]>([])
  useEffect(() => {
    if (!isFormOpen) return
    const look = async () => {
      const names = await invokeFromRenderer('output-names-to-press').catch(() => [])
      const found = [...new Set(pressesOf(names.flatMap((name) => [name, beginningOf(name)])))]
      // While a page loads nothing is there, and the recogniser would begin anew for that.
      if (found.length > 0) setPresses((before) => (isEqual(before, found) ? before : found))
    }
    void look()
    const timer = setInterval(look, LOOK_MS)
    return () => clearInterval(timer)
  }, [isFormOpen])
  return isFormOpen ? presses : null
}
