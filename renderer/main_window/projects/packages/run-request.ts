import { useRef, useState } from 'react'
import { failureText } from '#renderer/messaging'
import { publish } from '#shared/events'

/** Asks for one thing at a time, and shows why it failed. */
export const useRequest = () => {
  const [isRunning, setIsRunning] = useState(false)
  const isAtWork = useRef(false)
  const run = async (request: () => Promise<void>): Promise<void> => {
    if (isAtWork.current) return
    isAtWork.current = true
    setIsRunning(true)
    try {
      await request()
    } catch (error) {
      publish('alertError', { message: failureText(error) })
    } finally {
      isAtWork.current = false
      setIsRunning(false)
    }
  }
  return { isRunning, run }
}
