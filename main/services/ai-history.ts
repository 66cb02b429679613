import { join } from 'node:path'
import { app, dialog, safeStorage } from 'electron'
import { AiHistoryService, explainMacKeychainAccess, runWithPanelPromptVisible } from '#main/ai-history'
import { EncryptedUserRecords } from '#main/shell/encrypted-file'
import { tellWindows } from '#main/shell/ipc'
import type { ShellServices } from './shell.ts'

/** Builds the history of what the assistant did for people, which stays on this computer. */
export const buildHistoryServices = ({ windows, settingsService }: ShellServices) => {
  const { platform } = process
  return {
    aiHistoryService: new AiHistoryService({
      records: new EncryptedUserRecords({
        baseDir: join(app.getPath('userData'), 'storage/ai-history'),
        namespace: 'ai-history',
        encryption: safeStorage,
        runKeychainCall: runWithPanelPromptVisible(windows, platform),
        ...(platform === 'darwin' && { explainKeychain: () => explainMacKeychainAccess(windows, dialog) }),
      }),
      retentionLimit: settingsService.getLocalSettings().historyRetentionLimit,
      onChange: () => {
        tellWindows(windows, 'ai-history-changed')
      },
    }),
  }
}

export type HistoryServices = ReturnType<typeof buildHistoryServices>
