import { app, systemPreferences } from 'electron'
import { RecorderChannel, RecorderService } from '#main/recorder'
import { tellWindows } from '#main/shell/ipc'
import type { HistoryServices } from './ai-history.ts'
import type { ControlServices } from './control.ts'
import type { ShellServices } from './shell.ts'

/** Builds the recorder of tasks that people show. It hears nothing before they start a recording. */
export const buildRecorderServices = ({
  windows,
  accessibility,
  inputHook,
  outputs,
  globalShortcutService: shortcuts,
  aiHistoryService: history,
}: ShellServices & ControlServices & HistoryServices) => {
  const { platform } = process
  const recorder = new RecorderService({
    accessibility,
    inputHook,
    outputs,
    shortcuts,
    platform,
    systemPreferences,
    hasKeyboard: () => windows.hasKeyboard(),
    onStatus: (status) => {
      tellWindows(windows, 'recorder-status-changed', status)
    },
  })
  return {
    recorder,
    recorderChannel: new RecorderChannel({ recorder, history, platform, appVersion: app.getVersion() }),
  }
}

export type RecorderServices = ReturnType<typeof buildRecorderServices>
