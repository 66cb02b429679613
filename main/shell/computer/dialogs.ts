import { BrowserWindow, type Dialog, type WebContents } from 'electron'

export type OpenDialog = Pick<Dialog, 'showOpenDialog'>
export type SaveDialog = Pick<Dialog, 'showSaveDialog'>

// Both stand in front of the window that asks: others would hide them.

/** Has the person choose files or folders. None when they give up. */
export const chooseToOpen = async (
  dialog: OpenDialog,
  sender: WebContents,
  options: Parameters<OpenDialog['showOpenDialog']>[0],
): Promise<readonly string[]> => {
  const parent = BrowserWindow.fromWebContents(sender)
  const { canceled, filePaths } = await (parent
    ? dialog.showOpenDialog(parent, options)
    : dialog.showOpenDialog(options))
  return canceled ? [] : filePaths
}

/** Has the person choose where a file is saved. Null when they give up. */
export const chooseToSave = async (
  dialog: SaveDialog,
  sender: WebContents,
  options: Parameters<SaveDialog['showSaveDialog']>[0],
): Promise<string | null> => {
  const parent = BrowserWindow.fromWebContents(sender)
  const { canceled, filePath } = await (parent
    ? dialog.showSaveDialog(parent, options)
    : dialog.showSaveDialog(options))
  return canceled || !filePath ? null : filePath
}
