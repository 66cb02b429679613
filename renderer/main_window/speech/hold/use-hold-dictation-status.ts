import { useEffect, useState } from 'react'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { HoldDictationStatus } from '#shared/speech'

/** Whether holding keys dictates now, and why not; nothing until the main process has told. */
export const useHoldDictationStatus = (): HoldDictationStatus | undefined => {
  const [status, setStatus] = useState<HoldDictationStatus>()
  useEffect(() => {
    let isWanted = true
    const take = (news: HoldDictationStatus) => {
      if (isWanted) setStatus(news)
    }
    const end = onRendererEvent('hold-dictation-status-changed', take)
    invokeFromRenderer('hold-dictation-status').then(take, () => undefined)
    return () => {
      isWanted = false
      end()
    }
  }, [])
  return status
}
