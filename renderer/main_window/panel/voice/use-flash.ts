import { useEffect, useState } from 'react'
import { subscribe } from '#shared/events'

const FLASH_MS = 500

/** True for a moment after each command that was understood. */
export const useCommandFlash = (): boolean => {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = subscribe('voiceCommandHandled', () => {
      clearTimeout(timer)
      setIsShown(true)
      timer = setTimeout(() => setIsShown(false), FLASH_MS)
    })
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [])
  return isShown
}
