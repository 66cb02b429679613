import { createRequire } from 'node:module'
import { systemPreferences } from 'electron'
import { GlobalInputHook } from '#main/control/shortcuts'
import { HoldToDictate } from '#main/speech/hold'
import { DictationTyping } from '#main/speech/typing'
import { sharedPromise } from '#shared/lib'
import type { ControlServices } from './control.ts'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'
import type { TextServices } from './texts.ts'

/** How long a dictation waits for its model. */
const MODEL_START_MS = 20_000

/** Speech that becomes text in the person's program. */
export const buildSpeechServices = ({
  windowManagementService: windows,
  keyboardMouseService: output,
  globalShortcutService: shortcuts,
  llamaServerManager: server,
  inferenceEngine,
  inferenceChannel,
}: ShellServices & ControlServices & ModelServices & TextServices) => {
  const dictationTyping = new DictationTyping(output)
  return {
    dictationTyping,
    holdToDictate: new HoldToDictate({
      windows,
      output,
      typing: dictationTyping,
      inputHook: new GlobalInputHook(() => createRequire(import.meta.url)('uiohook-napi').uIOhook),
      shortcuts,
      platform: process.platform,
      systemPreferences,
      transcriber: null,
      model: {
        getEndpoint: sharedPromise(async () => {
          const endpoint = await inferenceEngine.warmLlamaServer(MODEL_START_MS)
          // Its memory is for whoever needs it next, once nobody dictates any more.
          inferenceChannel.releaseWhenIdle()
          return endpoint
        }),
        getSlotContextSize: () => server.getActiveContextSize(),
        holdInteractive: () => server.holdInteractive(),
      },
    }),
  }
}

export type SpeechServices = ReturnType<typeof buildSpeechServices>
