import { useEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { isDictationCommand, routeDictation } from '#renderer/controls/commands'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import { restAfterPhrase } from '#shared/commands'
import { publish, subscribe, type TopicPayload } from '#shared/events'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import { asNextUtterance, type WhisperLoadUpdate, type WhisperTranscription } from '#shared/speech'
import { changeDictationLanguage } from './change-dictation-language.ts'
import { reportDictation } from './report-dictation.ts'
import { followLoading } from './whisper-loading.ts'
import { WhisperRetries } from './whisper-retries.ts'

const { followWhisper } = useVoiceCommandsStore.getState()

/** Whether something was said to this computer. People may have turned to another device since. */
const isForHere = (deviceId = useCurrentDeviceStore.getState().id) =>
  deviceId === useDeviceStore.getState().virtualDeviceId

const transcribe = (utterance: TopicPayload<'audioStream'>) => {
  const { audio, text, typeCommands, isDictationMode, deviceId } = utterance
  const { isCaptureOnly } = useVoiceCommandsStore.getState()
  const commands = [...typeCommands]
  const dictated = commands.map((command) => restAfterPhrase(text, command)).find(Boolean)
  sendFromRenderer('whisper-utterance', {
    audio,
    typeOutput: isForHere(deviceId) && !isCaptureOnly,
    typeCommands: commands,
    isDictationMode,
    heard: isCaptureOnly ? '' : isDictationMode ? text : (dictated ?? ''),
    isCaptureOnly,
    deviceId,
  })
}

const followTranscription = (transcription: WhisperTranscription) => {
  followWhisper({ thinking: transcription.status === 'start' })
  if (transcription.status === 'complete') {
    const { text, isCaptureOnly, deviceId } = transcription
    if (text.trim()) publish('voiceHeard', { type: 'dictation', source: 'whisper', text })
    // The recogniser had heard something else, or it would have been carried out already.
    if (!isCaptureOnly && isDictationCommand(text)) {
      if (useVoiceCommandsStore.getState().isDictationMode)
        publish('voiceCommandDictation', { text, commandOnly: true })
    } else if (!isCaptureOnly) {
      if (!isForHere(deviceId) && text.trim()) routeDictation(asNextUtterance(text), deviceId)
      void reportDictation(text)
    }
    if (!useVoiceCommandsStore.getState().isDictationMode) sendFromRenderer('whisper-stop', false)
  }
  if (transcription.status === 'error') {
    const { heard: text, deviceId } = transcription
    if (text) publish('voiceCommandDictation', { text: asNextUtterance(text), deviceId })
    else useAlertsStore.getState().showWarning(i18n.t('common:dictation.notUnderstood'))
  }
}

const followLoad = (update: WhisperLoadUpdate, retries: WhisperRetries) => {
  followWhisper(followLoading(useVoiceCommandsStore.getState(), update))
  if (update.status !== 'ready' && update.status !== 'error') return
  followWhisper({ isWhisperReady: update.status === 'ready' })
  if (update.status === 'ready') retries.reset()
  else retries.noteFailure()
}

/** Asks how far Whisper is: it may be at work since before this page was loaded. */
const askForStatus = async () => {
  const status = await invokeFromRenderer('whisper-status')
  followWhisper({
    thinking: false,
    isWhisperReady: status === 'ready',
    isLoadingModel: status === 'initializing',
    loadingModelItems: [],
  })
}

const followDictation = () => {
  const retries = new WhisperRetries()
  askForStatus().catch(() => undefined)
  const end = together(
    subscribe('whisperInitialize', () => sendFromRenderer('whisper-load')),
    subscribe('whisperStart', () => sendFromRenderer('whisper-listen')),
    // Whoever pauses wants the text that they have dictated until then.
    subscribe('whisperStop', () => sendFromRenderer('whisper-stop', false)),
    subscribe('whisperTerminate', () => {
      retries.reset()
      followWhisper({ isWhisperReady: false, isLoadingModel: false, loadingModelItems: [] })
      sendFromRenderer('whisper-end')
    }),
    subscribe('audioStream', transcribe),
    subscribe('dictationLanguageCommand', (command) => void changeDictationLanguage(command)),
    onRendererEvent('whisper-transcription', followTranscription),
    onRendererEvent('whisper-load-update', (update) => followLoad(update, retries)),
  )
  return () => {
    end()
    retries.reset()
    sendFromRenderer('whisper-end')
  }
}

/** Has Whisper write down what is dictated to the panel, for as long as it serves. */
export const useWhisperDictation = (): void => useEffect(followDictation, [])
