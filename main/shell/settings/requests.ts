import { handleIpcInvoke } from '#main/shell/ipc'
import type { SettingsService } from './settings-service.ts'

/** A window that asks while a session ends is the next user's: it waits for the settings to be reset. */
export const registerSettingsRequests = (
  settings: SettingsService,
  sessionSettled: () => Promise<void>,
): void => {
  handleIpcInvoke('settings-get', async () => {
    await sessionSettled()
    return settings.getLocalSettings()
  })
}
