import { useRef } from 'react'
import { failureText } from '#renderer/messaging'
import { publish } from '#shared/events'

/** Asks for one thing at a time, and shows why it failed. */
export const useRequest = (): ((request: () => Promise<void>) => Promise<void>) => {
  const isAtWork = useRef(false)
  return async (request) => {
    if (isAtWork.current) return
    isAtWork.current = true
    try {
      await request()
    } catch (error) {
      publish('alertError', { message: failureText(error) })
    } finally {
      isAtWork.current = false
    }
  }
}
