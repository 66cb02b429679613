import { stat } from 'node:fs/promises'
import type { WebContents } from 'electron'
import { localComputer } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import { expandFileExtensions, normalizeFileExtensions } from '#shared/files'
import type { ChosenPath, PathChoice } from '#shared/ipc'
import { PathScope } from '#shared/path-scope'
import { chooseToOpen, type OpenDialog } from './dialogs.ts'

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
  return lookAt(await chooseToOpen(dialog, sender, options))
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
