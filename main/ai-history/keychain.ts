import type { BrowserWindow } from 'electron'
import { type MessageDialog, showMessage } from '#main/shell/computer'
import type { RunKeychainCall } from '#main/shell/encrypted-file'
import type { OpenWindows } from '#main/shell/ipc'
import { i18n } from '#shared/localization'

type Windows = Pick<OpenWindows, 'mainWindow' | 'panelWindow'>

const exists = (window: BrowserWindow | null): window is BrowserWindow =>
  window !== null && !window.isDestroyed()

/** Makes room for the question of macOS: it would open behind the panel, which stands above everything. */
export const runWithPanelPromptVisible =
  (windows: Windows, platform: NodeJS.Platform): RunKeychainCall =>
  (call) => {
    const { panelWindow: panel } = windows
    if (platform !== 'darwin' || !exists(panel) || !panel.isAlwaysOnTop()) return call()
    panel.setAlwaysOnTop(false)
    try {
      // The question holds up this process until it is answered.
      return call()
    } finally {
      if (exists(panel)) panel.setAlwaysOnTop(true, 'screen-saver')
    }
  }

const resolveDialogParent = ({ mainWindow, panelWindow }: Windows): BrowserWindow | null => {
  if (exists(panelWindow) && panelWindow.isVisible()) return panelWindow
  return [mainWindow, panelWindow].find(exists) ?? null
}

/** Says why macOS is about to ask for the keychain, and waits until the person has read it. */
export const explainMacKeychainAccess = async (windows: Windows, dialog: MessageDialog): Promise<void> => {
  const parent = resolveDialogParent(windows)
  parent?.show()
  parent?.focus()
  await showMessage(dialog, parent, {
    type: 'info',
    buttons: [i18n.t('common:aiHistory.keychain.continue')],
    defaultId: 0,
    noLink: true,
    title: i18n.t('common:aiHistory.keychain.title'),
    message: i18n.t('common:aiHistory.keychain.message'),
    detail: i18n.t('common:aiHistory.keychain.detail'),
  })
}
