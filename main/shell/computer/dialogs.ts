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

/** The windows in which people choose a file now. */
const choosing = new Set<WebContents>()

/** The second press of a double click would open the same dialog once more, behind the first one. It gives nothing. */
const askOnce = async <Answer>(
  sender: WebContents,
  ask: (parent: BrowserWindow | null) => Promise<Answer>,
): Promise<Answer | null> => {
  if (choosing.has(sender)) return null
  choosing.add(sender)
  try {
    return await ask(BrowserWindow.fromWebContents(sender))
  } finally {
    choosing.delete(sender)
  }
}

/** Has the person choose files or folders. None when they give up. */
export const chooseToOpen = async (
  dialog: OpenDialog,
  sender: WebContents,
  options: Parameters<OpenDialog['showOpenDialog']>[0],
): Promise<readonly string[]> => {
  const answer = await askOnce(sender, (parent) =>
    parent ? dialog.showOpenDialog(parent, options) : dialog.showOpenDialog(options),
  )
  return !answer || answer.canceled ? [] : answer.filePaths
}

/** Has the person choose where a file is saved. Null when they give up. */
export const chooseToSave = async (
  dialog: SaveDialog,
  sender: WebContents,
  options: Parameters<SaveDialog['showSaveDialog']>[0],
): Promise<string | null> => {
  const answer = await askOnce(sender, (parent) =>
    parent ? dialog.showSaveDialog(parent, options) : dialog.showSaveDialog(options),
  )
  return answer && !answer.canceled && answer.filePath ? answer.filePath : null
}
