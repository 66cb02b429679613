import { useEffect, useState } from 'react'
import { subscribe } from '#shared/events'

const FLASH_MS = 500

/** True for a moment after each command that was understood. */
export const useCommandFlash = (
  topic: 'voiceCommandHandled' | 'cameraCommandHandled' = 'voiceCommandHandled',
): boolean => {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = subscribe(topic, () => {
      clearTimeout(timer)
      setIsShown(true)
      timer = setTimeout(() => setIsShown(false), FLASH_MS)
    })
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [topic])
  return isShown
}
