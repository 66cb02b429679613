import { useEffect } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { isLandingDevice } from '#renderer/controls/landing'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { selectAudioInputDevice, useVoiceCommandsStore } from '#renderer/speech'
import type { AudioInputsRequest, PanelSpeechState, SpeechMode } from '#shared/automation'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useDesktopPanelStore } from '../store/index.ts'

const SYSTEM_DEFAULT = 'default'

const speechState = (): PanelSpeechState => {
  const { isListening, isTransitioning, isPaused, isDictationMode, isWhisperEnabled, preferredInputDevice } =
    useVoiceCommandsStore.getState()
  const { isVoiceRunning: isOn } = useDesktopPanelStore.getState()
  return {
    isOn,
    listening: isOn && !isPaused && (isListening || isTransitioning),
    dictationMode: isDictationMode,
    paused: isPaused,
    whisperEnabled: isWhisperEnabled,
    selectedInputDeviceId: preferredInputDevice?.deviceId ?? null,
  }
}

/** Tells other programs what is heard, and how the panel listens whenever that has changed. */
const followSpeech = () => {
  // Somebody may spell their password there.
  if (isLandingDevice(useCurrentDeviceStore.getState().id)) return () => undefined
  let last = ''
  const report = () => {
    const state = speechState()
    const text = JSON.stringify(state)
    if (text !== last) sendFromRenderer('automation-speech-state', state)
    last = text
  }
  report()
  return together(
    subscribe('voiceHeard', (heard) => sendFromRenderer('automation-speech-heard', heard)),
    useVoiceCommandsStore.subscribe(report),
    useDesktopPanelStore.subscribe(report),
  )
}

const answerAudioInputs = async ({ requestId, deviceId }: AudioInputsRequest) => {
  await useVoiceCommandsStore.getState().updateDeviceList()
  const { audioInputDevices, preferredInputDevice } = useVoiceCommandsStore.getState()
  const wanted = deviceId ? audioInputDevices.find((device) => device.deviceId === deviceId) : null
  const isFound = wanted !== undefined
  if (deviceId !== undefined && isFound) void selectAudioInputDevice(wanted)
  const chosen = deviceId !== undefined && isFound ? wanted : preferredInputDevice
  const selectedDeviceId = chosen?.deviceId ?? null
  sendFromRenderer('automation-audio-inputs-listed', {
    requestId,
    selectedDeviceId,
    devices: audioInputDevices.map((device) => ({
      deviceId: device.deviceId,
      label: device.label,
      groupId: device.groupId,
      isDefault: device.deviceId === SYSTEM_DEFAULT,
      selected: device.deviceId === (selectedDeviceId ?? SYSTEM_DEFAULT),
    })),
    ...(!isFound && { error: 'not_found' }),
  })
}

const servePrograms = () => {
  const { setCaptureOnly, updateDictationMode } = useVoiceCommandsStore.getState()
  let endFollowing = () => {}
  const apply = ({ isFollowed, captureOnly }: SpeechMode) => {
    setCaptureOnly(captureOnly)
    endFollowing()
    endFollowing = isFollowed ? followSpeech() : () => {}
  }
  invokeFromRenderer('automation-speech-mode').then(apply, (error) =>
    console.error('Whether other programs listen is not known:', error),
  )
  const end = together(
    subscribe('voiceTakenBack', () => {
      setCaptureOnly(false)
      updateDictationMode(false)
      sendFromRenderer('automation-speech-taken-back')
    }),
    onRendererEvent('automation-speech-mode-changed', apply),
    onRendererEvent('automation-speech-off', () => useDesktopPanelStore.setState({ isVoiceRunning: false })),
    onRendererEvent('automation-audio-inputs', (request) => void answerAudioInputs(request)),
  )
  return () => {
    end()
    endFollowing()
    setCaptureOnly(false)
  }
}

/** Lets other programs follow the person's voice, while the person has allowed them to ask. */
export const useSpeechRecognitionBridge = (): void => useEffect(servePrograms, [])
