import { createRequire } from 'node:module'
import { systemPreferences } from 'electron'
import { GlobalInputHook } from '#main/control/shortcuts'
import { HoldToDictate } from '#main/speech/hold'
import { countWords } from '#main/speech/rewrite'
import { DictationTyping } from '#main/speech/typing'
import type { ControlServices } from './control.ts'
import type { ShellServices } from './shell.ts'

/** Speech that becomes text in the person's program. */
export const buildSpeechServices = ({
  windowManagementService: windows,
  keyboardMouseService: output,
  globalShortcutService: shortcuts,
}: ShellServices & ControlServices) => {
  const dictationTyping = new DictationTyping(output)
  const inputHook = new GlobalInputHook(() => createRequire(import.meta.url)('uiohook-napi').uIOhook)
  return {
    dictationTyping,
    holdToDictate: new HoldToDictate({
      windows,
      output,
      typing: dictationTyping,
      inputHook,
      shortcuts,
      platform: process.platform,
      systemPreferences,
      transcriber: null,
      buildRewriter: () => ({
        isEnabled: false,
        isEligible: () => false,
        rewrite: async (text) => ({
          text,
          rewritten: false,
          skipped: 'disabled',
          code: false,
          words: countWords(text),
          rewriteMs: 0,
        }),
      }),
      warmModel: () => undefined,
    }),
  }
}

export type SpeechServices = ReturnType<typeof buildSpeechServices>
