import { BrowserWindow, type Dialog, type WebContents } from 'electron'

export type OpenDialog = Pick<Dialog, 'showOpenDialog'>
export type SaveDialog = Pick<Dialog, 'showSaveDialog'>
export type MessageDialog = Pick<Dialog, 'showMessageBox'>

// All stand in front of a window, where there is one: others would hide them.

/** Tells the person something, or asks them. */
export const showMessage = (
  dialog: MessageDialog,
  parent: BrowserWindow | null | undefined,
  message: Parameters<MessageDialog['showMessageBox']>[0],
): ReturnType<MessageDialog['showMessageBox']> =>
  parent ? dialog.showMessageBox(parent, message) : dialog.showMessageBox(message)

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
