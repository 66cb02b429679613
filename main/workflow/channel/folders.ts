import type { WorkspaceFolders } from '#shared/ipc'
import type { LocalAppSettings } from '#shared/settings'
import type { AutomationStartRequest } from '#shared/workflow'

/** Where the person lets the assistant work. */
export const foldersOf = ({
  aiWorkspaceFolder,
  restrictAiToFolder,
  aiNewFilesFolder,
}: LocalAppSettings): WorkspaceFolders => ({
  workspaceFolderPath: aiWorkspaceFolder,
  restrictToFolder: restrictAiToFolder,
  newFileFolderPath: aiNewFilesFolder,
})

/** Where one run may work. A run that wants a folder of its own gets it, unless the person has set one for all. */
export const foldersForRun = (
  { restrictToRunWorkspace, runWorkspaceFolderPath: own }: AutomationStartRequest,
  folders: WorkspaceFolders,
): WorkspaceFolders =>
  restrictToRunWorkspace && own && !folders.restrictToFolder
    ? { workspaceFolderPath: own, restrictToFolder: true, newFileFolderPath: own }
    : folders
