import type { WorkspaceFolders } from '#shared/ipc'
import type { LocalAppSettings } from '#shared/settings'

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
