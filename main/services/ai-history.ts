import { join } from 'node:path'
import { app, dialog, safeStorage } from 'electron'
import { AiHistoryService, explainMacKeychainAccess, runWithPanelPromptVisible } from '#main/ai-history'
import { EncryptedUserJsonFile } from '#main/shell/encrypted-file'
import { sendToRenderer } from '#main/shell/ipc'
import type { ShellServices } from './shell.ts'

/** What the assistant did for people, on this computer alone. */
export const buildHistoryServices = ({
  windowManagementService: windows,
  settingsService,
}: ShellServices) => {
  const { platform } = process
  return {
    aiHistoryService: new AiHistoryService({
      file: new EncryptedUserJsonFile(
        join(app.getPath('userData'), 'storage/ai-history'),
        'ai-history',
        safeStorage,
        runWithPanelPromptVisible(windows, platform),
        {
          version: 2,
          ...(platform === 'darwin' && { explainKeychain: () => explainMacKeychainAccess(windows, dialog) }),
        },
      ),
      retentionLimit: settingsService.getLocalSettings().historyRetentionLimit,
      onChange: () => {
        for (const window of [windows.mainWindow, windows.panelWindow])
          sendToRenderer(window, 'ai-history-changed')
      },
    }),
  }
}

export type HistoryServices = ReturnType<typeof buildHistoryServices>
