import { handleIpcInvoke, onIpcEvent, onPanelEvent, type PanelWindow } from '#main/shell/ipc'
import type { DictationModels } from './dictation-models.ts'
import type { SpeechTranscriber } from './speech-transcriber.ts'
import type { WhisperChannel } from './whisper-channel.ts'

interface Parts {
  readonly windows: {
    readonly panelWindow: PanelWindow | null
    readonly panelWindowCloseHandlers: (() => void)[]
  }
  readonly whisperChannel: WhisperChannel
  readonly speechTranscriber: SpeechTranscriber
  readonly dictationModels: DictationModels
  readonly holdToDictate: { untilTyped(): Promise<void> }
}

/** Takes from the panel what is dictated, and from the settings which model is to write it down. */
export const registerWhisperRequests = ({
  windows,
  whisperChannel: channel,
  speechTranscriber: transcriber,
  dictationModels: models,
  holdToDictate,
}: Parts): void => {
  windows.panelWindowCloseHandlers.push(() => channel.end())
  handleIpcInvoke('dictation-typed', async () => {
    await Promise.all([channel.untilTyped(), holdToDictate.untilTyped()])
  })
  handleIpcInvoke('whisper-status', () => channel.status)
  handleIpcInvoke('whisper-change-language', (_event, command) => transcriber.changeLanguage(command))
  handleIpcInvoke('whisper-models', () => models.getDictationModelChoices())
  onPanelEvent(windows, 'whisper-load', () => void channel.ensureInitialized())
  onPanelEvent(windows, 'whisper-listen', () => channel.listen())
  onPanelEvent(windows, 'whisper-utterance', (_event, utterance) => channel.transcribe(utterance))
  onPanelEvent(windows, 'whisper-stop', (_event, isInterrupted) => channel.stopProcess(isInterrupted))
  onPanelEvent(windows, 'whisper-end', () => channel.end())
  onIpcEvent('whisper-download-model', () => void models.adoptModelChoice())
  onIpcEvent('whisper-cancel-download', (_event, modelId) => models.cancelDownload(modelId))
}
