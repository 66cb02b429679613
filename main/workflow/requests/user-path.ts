import { localComputer } from '#main/node'
import type { WorkspaceFolders } from '#shared/ipc'
import { PathScope } from '#shared/path-scope'

const noFolders: WorkspaceFolders = {
  workspaceFolderPath: null,
  restrictToFolder: false,
  newFileFolderPath: null,
}

/** A path as people and the assistant write it: "~" is the home folder, and others begin in the assistant's own. */
export const resolveUserPath = (written: string, folders = noFolders): string =>
  new PathScope(localComputer()).resolvePath(written, folders)
