import { handleIpcInvoke } from '#main/shell/ipc'
import type { SettingsService } from './settings-service.ts'

export const registerSettingsRequests = (settings: SettingsService): void => {
  handleIpcInvoke('settings-get', () => settings.getLocalSettings())
}
