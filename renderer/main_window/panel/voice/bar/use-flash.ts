import { useEffect, useState } from 'react'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'

const FLASH_MS = 500

/** True for a moment after each command that was understood, unless it can't do anything. */
export const useCommandFlash = (
  topic: 'voiceCommandHandled' | 'cameraCommandHandled' = 'voiceCommandHandled',
): boolean => {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = together(
      subscribe(topic, () => {
        clearTimeout(timer)
        setIsShown(true)
        timer = setTimeout(() => setIsShown(false), FLASH_MS)
      }),
      subscribe('voiceCommandResult', ({ isSuccess }) => {
        if (!isSuccess) setIsShown(false)
      }),
    )
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [topic])
  return isShown
}
