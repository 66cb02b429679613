import { isEqual } from 'es-toolkit'
import { useEffect } from 'react'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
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

const follow = () => {
  let isOver = false
  let stop = () => {}
  const begin = async () => {
    const last = await invokeFromRenderer('panel-last-hands-free')
    if (isOver) return
    if (last) goOn(last)
    let told: HandsFreeState | undefined
    const tell = () => {
      const state = currentState()
      if (isEqual(state, told)) return
      told = state
      sendFromRenderer('panel-hands-free', state)
    }
    stop = together(useDesktopPanelStore.subscribe(tell), useVoiceCommandsStore.subscribe(tell))
    tell()
  }
  begin().catch((error: unknown) => console.error('Nobody knows whether to go on listening:', error))
  return () => {
    isOver = true
    stop()
  }
}

/** Goes on listening and watching when the panel's page was lost: some people have no other way to control anything. */
export const useHandsFree = (): void => useEffect(follow, [])
