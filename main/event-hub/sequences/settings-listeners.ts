import { followGlobalShortcuts } from '#main/control/shortcuts'
import { sendToRenderer, tellWindows } from '#main/shell/ipc'
import type { LocalAppSettings } from '#shared/settings'
import type { HubServices } from '../services.ts'
import type { Phases } from './phases.ts'

/** Opens, moves or closes the command feed. */
const followCommandFeed = (
  { windowManagementService: windows }: HubServices,
  settings: LocalAppSettings,
): void => {
  if (settings.commandOverlayType === 'hidden') {
    windows.commandWindow?.destroy()
    windows.commandWindow = null
  } else if (!windows.commandWindow) windows.createCommandWindow()
  else if (settings.commandOverlayPosition) windows.moveCommandOverlayWindow(settings)
}

/** Who follows the settings. They are stored by then, unless that failed. */
export const settingsListeners: Phases<[HubServices, LocalAppSettings]> = {
  commandFeed: [['Failed to adapt the command feed', followCommandFeed]],
  panel: [
    [
      'Failed to dock the panel',
      ({ windowManagementService }, { panelPosition }) =>
        panelPosition && windowManagementService.handlePanelPositionChange(),
    ],
  ],
  windows: [
    [
      'Failed to tell the windows',
      (services, settings) => {
        tellWindows(services.windowManagementService, 'settings-changed', settings)
        sendToRenderer(services.windowManagementService.browserWindow, 'settings-changed', settings)
      },
    ],
  ],
  system: [
    [
      'Failed to apply the shortcuts',
      ({ globalShortcutService, windowManagementService }, { globalShortcuts }) =>
        globalShortcuts &&
        followGlobalShortcuts(globalShortcutService, globalShortcuts, windowManagementService),
    ],
    ['Failed to apply the start at login', ({ autoStartService }) => autoStartService.setupAutoStart()],
    [
      'Failed to apply the theme',
      ({ systemTheme }, { uiThemeType }) => {
        systemTheme.themeSource = uiThemeType ?? 'system'
      },
    ],
    [
      'Failed to apply the keys that dictate',
      ({ holdToDictate }, settings) => holdToDictate.applySettings(settings),
    ],
    [
      'Failed to apply the words and the model of dictation',
      ({ speechTranscriber, dictationModels }, { dictationVocabulary, dictationModel }) => {
        speechTranscriber.setVocabulary(dictationVocabulary)
        dictationModels.setDictationModel(dictationModel)
      },
    ],
    ['Failed to apply the sounds', ({ sounds }, settings) => sounds.updateSettings(settings)],
    [
      'Failed to apply the limit of the AI history',
      async ({ aiHistoryService, windowManagementService }, { historyRetentionLimit }) => {
        await aiHistoryService.setRetentionLimit(historyRetentionLimit)
        sendToRenderer(windowManagementService.mainWindow, 'ai-history-changed')
      },
    ],
  ],
}
