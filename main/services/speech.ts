import { app, BrowserWindow, session, systemPreferences } from 'electron'
import { HoldToDictate } from '#main/speech/hold'
import { MediaDecoder, MediaTranscriber } from '#main/speech/media'
import { DictationModels, SpeechTranscriber, WhisperChannel } from '#main/speech/transcription'
import { DictationTyping } from '#main/speech/typing'
import { sharedPromise } from '#shared/lib'
import type { ControlServices } from './control.ts'
import { forkWorker } from './fork-worker.ts'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'
import type { TextServices } from './texts.ts'
import type { WhisperServices } from './whisper.ts'

/** How long a dictation waits for its model. */
const MODEL_START_MS = 20_000

/** Builds what turns speech into text in the person's program. */
export const buildSpeechServices = ({
  programFolder,
  locales,
  settingsService,
  windows,
  keyboard,
  outputs,
  commandGate,
  globalShortcutService: shortcuts,
  keyWatch,
  server,
  inferenceEngine,
  whisperServerManager,
  sharedWhisperServer,
  whisperAssetManager,
}: ShellServices & ControlServices & ModelServices & TextServices & WhisperServices) => {
  const dictationTyping = new DictationTyping(
    outputs,
    () => locales.getLocalePreferences().defaultVoiceLocale,
  )
  const speechTranscriber = new SpeechTranscriber({
    windows,
    locales,
    manager: whisperServerManager,
    server: sharedWhisperServer,
    settings: settingsService.getLocalSettings(),
  })
  const dictationModels = new DictationModels({
    windows,
    transcriber: speechTranscriber,
    server: sharedWhisperServer,
    assets: whisperAssetManager,
  })
  return {
    dictationTyping,
    speechTranscriber,
    dictationModels,
    mediaTranscriber: new MediaTranscriber({
      decoder: new MediaDecoder({
        BrowserWindow,
        sessions: session,
        largestPageBytes: () =>
          Math.max(
            0,
            ...app
              .getAppMetrics()
              .map(({ type, memory }) => (type === 'Tab' ? memory.workingSetSize * 1024 : 0)),
          ),
      }),
      transcriber: speechTranscriber,
    }),
    whisperChannel: new WhisperChannel({
      windows,
      transcriber: speechTranscriber,
      typing: dictationTyping,
      cancelDownloads: () => dictationModels.cancelOtherDownloads(),
      fork: () => forkWorker(programFolder, 'whisperWorker', 'Norvanta Whisper Worker'),
    }),
    holdToDictate: new HoldToDictate({
      windows,
      outputs,
      typing: dictationTyping,
      keyWatch,
      ownKeysDown: () => keyboard.downKeys,
      shortcuts,
      platform: process.platform,
      systemPreferences,
      transcriber: speechTranscriber,
      mayBegin: () => commandGate.letsWorkBegin(),
      model: {
        getEndpoint: sharedPromise(() => inferenceEngine.warmLlamaServer(MODEL_START_MS)),
        getSlotContextSize: () => server.getActiveContextSize(),
        holdInteractive: () => server.holdInteractive(),
      },
    }),
  }
}

export type SpeechServices = ReturnType<typeof buildSpeechServices>
