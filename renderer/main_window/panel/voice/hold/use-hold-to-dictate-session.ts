import { useEffect } from 'react'
import { selectOwnComputer, useDeviceStore } from '#renderer/controls'
import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { useIsTextGenerationOn } from '#renderer/text-generation'
import { followHolds } from './follow-holds.ts'
import { followProgress } from './follow-progress.ts'

/** Tells the main process how dictations may be worked on. Their texts are written and typed on this computer. */
const useDictationCapabilities = (): void => {
  const device = useDeviceStore(selectOwnComputer)
  const userName = useCurrentUserStore((state) => state.currentUser?.firstName)
  const whisper = Boolean(device?.isEnhancedDictation)
  const aiRewrite = useIsTextGenerationOn()
  const userPreferences = device?.genAISettings?.additionalTextGenerationPrompt
  useEffect(() => {
    sendFromRenderer('hold-dictation-capabilities', {
      whisper,
      aiRewrite,
      ...(userPreferences && { userPreferences }),
      ...(userName && { userName }),
    })
  }, [whisper, aiRewrite, userPreferences, userName])
}

/** Lets people dictate into any program while they hold some keys. */
export const useHoldToDictateSession = (): void => {
  useDictationCapabilities()
  useEffect(followHolds, [])
  useEffect(followProgress, [])
}
