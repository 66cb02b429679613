import { useEffect } from 'react'
import { keepBeyondPage, requestTo, sendFromRenderer } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import type { HandsFreeState } from '#shared/ipc'
import { together } from '#shared/lib'
import { useDesktopPanelStore } from '../store/index.ts'

const currentState = (): HandsFreeState => {
  const { isVoiceRunning, isCameraRunning } = useDesktopPanelStore.getState()
  const { isPaused, isDictationMode } = useVoiceCommandsStore.getState()
  return { isListening: isVoiceRunning, isPaused, isDictating: isDictationMode, isWatching: isCameraRunning }
}

const goOn = ({ isListening, isPaused, isDictating, isWatching }: HandsFreeState) => {
  const { startVoice, startCamera } = useDesktopPanelStore.getState()
  const { updateDictationMode, pauseListening } = useVoiceCommandsStore.getState()
  if (isListening) {
    startVoice()
    updateDictationMode(isDictating)
    if (isPaused) pauseListening()
  }
  if (isWatching) startCamera()
}

const keepHandsFree = () =>
  keepBeyondPage({
    recall: requestTo('panel-last-hands-free'),
    restore: goOn,
    read: currentState,
    follow: (changed) =>
      together(useDesktopPanelStore.subscribe(changed), useVoiceCommandsStore.subscribe(changed)),
    keep: (state) => sendFromRenderer('panel-hands-free', state),
  })

/** Goes on listening and watching when the panel's page was lost: some people have no other way to control anything. */
export const useHandsFree = (): void => useEffect(keepHandsFree, [])
