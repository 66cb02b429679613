import type { WebContents } from 'electron'
import { handleIpcInvoke, onIpcEvent, type PanelWindow } from '#main/shell/ipc'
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
}

/** Takes from the panel what is dictated, and from the settings which model is to write it down. */
export const registerWhisperRequests = ({
  windows,
  whisperChannel: channel,
  speechTranscriber: transcriber,
  dictationModels: models,
}: Parts): void => {
  // What they say is typed into other programs.
  const isPanel = (sender: WebContents) => sender === windows.panelWindow?.webContents
  windows.panelWindowCloseHandlers.push(() => channel.end())
  handleIpcInvoke('whisper-status', () => channel.status)
  handleIpcInvoke('whisper-change-language', (_event, command) => transcriber.changeLanguage(command))
  handleIpcInvoke('whisper-models', () => models.getDictationModelChoices())
  onIpcEvent('whisper-load', ({ sender }) => {
    if (isPanel(sender)) void channel.ensureInitialized()
  })
  onIpcEvent('whisper-listen', ({ sender }) => {
    if (isPanel(sender)) channel.listen()
  })
  onIpcEvent('whisper-utterance', ({ sender }, utterance) => {
    if (isPanel(sender)) channel.transcribe(utterance)
  })
  onIpcEvent('whisper-stop', ({ sender }, isInterrupted) => {
    if (isPanel(sender)) channel.stopProcess(isInterrupted)
  })
  onIpcEvent('whisper-end', ({ sender }) => {
    if (isPanel(sender)) channel.end()
  })
  onIpcEvent('whisper-download-model', () => void models.adoptModelChoice())
  onIpcEvent('whisper-cancel-download', (_event, modelId) => models.cancelDownload(modelId))
}
