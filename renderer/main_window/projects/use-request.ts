import { useRef } from 'react'
import { tellableFailure } from '#renderer/messaging'
import { publish } from '#shared/events'
import { i18n } from '#shared/localization'

/** Asks for one thing at a time, and shows why it failed. */
export const useRequest = (): ((request: () => Promise<void>) => Promise<void>) => {
  const isAtWork = useRef(false)
  return async (request) => {
    if (isAtWork.current) return
    isAtWork.current = true
    try {
      await request()
    } catch (error) {
      console.error('Something of a project failed:', error)
      publish('alertError', { message: tellableFailure(i18n.t('common:extensions.failed'), error) })
    } finally {
      isAtWork.current = false
    }
  }
}
