import { followGlobalShortcuts } from '#main/control/shortcuts'
import { sendToRenderer, tellWindows } from '#main/shell/ipc'
import type { LocalAppSettings } from '#shared/settings'
import type { HubServices } from '../services.ts'
import type { Phases } from './phases.ts'

/** Opens, moves or closes the command feed. */
const followCommandFeed = ({ windows }: HubServices, settings: LocalAppSettings): void => {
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
      ({ windows }, { panelPosition }) => panelPosition && windows.handlePanelPositionChange(),
    ],
  ],
  windows: [
    [
      'Failed to tell the windows',
      (services, settings) => {
        tellWindows(services.windows, 'settings-changed', settings)
        sendToRenderer(services.windows.browserWindow, 'settings-changed', settings)
      },
    ],
  ],
  system: [
    [
      'Failed to apply the shortcuts',
      ({ globalShortcutService, windows }, { globalShortcuts }) =>
        globalShortcuts && followGlobalShortcuts(globalShortcutService, globalShortcuts, windows),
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
      async ({ aiHistoryService, windows }, { historyRetentionLimit }) => {
        await aiHistoryService.setRetentionLimit(historyRetentionLimit)
        sendToRenderer(windows.mainWindow, 'ai-history-changed')
      },
    ],
  ],
}
