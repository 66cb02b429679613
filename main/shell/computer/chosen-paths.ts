import { stat } from 'node:fs/promises'
import { BrowserWindow, type Dialog, type WebContents } from 'electron'
import { localComputer } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import { expandFileExtensions, normalizeFileExtensions } from '#shared/files'
import type { ChosenPath, PathChoice } from '#shared/ipc'
import { PathScope } from '#shared/path-scope'

export type OpenDialog = Pick<Dialog, 'showOpenDialog'>

/** What isn't there any more is left out. */
const lookAt = async (paths: readonly string[]): Promise<readonly ChosenPath[]> => {
  const found = await Promise.all(
    paths.map((path) =>
      stat(path).then(
        (entry) => [{ path, isFolder: entry.isDirectory() }],
        () => [],
      ),
    ),
  )
  return found.flat()
}

/** In front of the window that asks: others would hide it. */
const choose = async (dialog: OpenDialog, sender: WebContents, choice: PathChoice) => {
  const { title, kind, multiple = false, extensions, isExact = false } = choice
  const acceptedOf = isExact ? normalizeFileExtensions : expandFileExtensions
  const accepted = kind === 'file' ? acceptedOf(extensions) : null
  const options = {
    ...(title && { title }),
    ...(accepted && {
      filters: [{ name: accepted.map((end) => `.${end}`).join(', '), extensions: accepted }],
    }),
    properties: [
      kind === 'file' ? ('openFile' as const) : ('openDirectory' as const),
      ...(multiple ? ['multiSelections' as const] : []),
    ],
  }
  const parent = BrowserWindow.fromWebContents(sender)
  const { canceled, filePaths } = parent
    ? await dialog.showOpenDialog(parent, options)
    : await dialog.showOpenDialog(options)
  return canceled ? [] : lookAt(filePaths)
}

/** Windows have no files of their own: they ask which ones the person means. */
export const registerPathRequests = (dialog: OpenDialog): void => {
  const scope = new PathScope(localComputer())
  handleIpcInvoke('computer-choose-paths', ({ sender }, choice) => choose(dialog, sender, choice))
  handleIpcInvoke('computer-look-at-paths', (_event, paths) => lookAt(paths))
  handleIpcInvoke('computer-paths-outside', (_event, paths, folder) =>
    paths.filter((one) => !scope.isPathInside(one, folder)),
  )
}
