import { platform } from 'node:os'
import { runTool } from '#main/node'
import { type MessageDialog, openPrivacySettings, showMessage } from '#main/shell/computer'
import type { OpenWindows } from '#main/shell/ipc'
import { i18n } from '#shared/localization'

const texts = 'common:fileAccess'

/** Tells the person how to let the assistant read their files, and opens the place where they do. */
export const showFilesystemPermissionHelp = async (
  { mainWindow, panelWindow }: Pick<OpenWindows, 'mainWindow' | 'panelWindow'>,
  dialog: MessageDialog,
  scope: string,
): Promise<void> => {
  const where = scope ? i18n.t(`${texts}.folder`, { scope }) : i18n.t(`${texts}.files`)
  const parent = [mainWindow, panelWindow].find((window) => window && !window.isDestroyed())
  const { response } = await showMessage(dialog, parent, {
    type: 'warning',
    title: i18n.t(`${texts}.title`),
    message: i18n.t(`${texts}.message`),
    detail: i18n.t(`${texts}.detail`, { where }),
    buttons: [
      i18n.t(`${texts}.openFilesAndFolders`),
      i18n.t(`${texts}.openFullDiskAccess`),
      i18n.t(`${texts}.notNow`),
    ],
    defaultId: 0,
    cancelId: 2,
  })
  const pane = (['filesAndFolders', 'fullDiskAccess'] as const)[response]
  if (pane) await openPrivacySettings({ platform: platform(), run: runTool }, pane)
}
