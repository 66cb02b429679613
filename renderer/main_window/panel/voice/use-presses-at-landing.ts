import { isEqual } from 'es-toolkit'
import { useEffect, useState } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { pressesOf } from '#renderer/controls/commands'
import { isLandingDevice } from '#renderer/controls/landing'
import { invokeFromRenderer } from '#renderer/messaging'

/** Pages of the cloud follow each other there, and none of them tells when it is shown. */
const LOOK_MS = 1000

/** With nobody signed in only known phrases are heard. The names of what can be pressed have to be among them. */
export const usePressesAtLanding = (): readonly string[] => {
  const isAtLanding = useCurrentDeviceStore(({ id }) => isLandingDevice(id))
  const [presses, setPresses] = useState<readonly string[]>([])
  useEffect(() => {
    if (!isAtLanding) return
    const look = async () => {
      const found = pressesOf(await invokeFromRenderer('output-names-to-press').catch(() => []))
      // While a page loads nothing is there, and the recogniser would begin anew for that.
      if (found.length > 0) setPresses((before) => (isEqual(before, found) ? before : found))
    }
    void look()
    const timer = setInterval(look, LOOK_MS)
    return () => clearInterval(timer)
  }, [isAtLanding])
  return presses
}
