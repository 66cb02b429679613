import type { RunProject } from '#main/projects/projects'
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

/**
 * Where one run may work. A run that wants a folder of its own gets it, unless the person has set one for all. Else it
 * works in that of its project.
 */
export const foldersForRun = (
  { restrictToRunWorkspace, runWorkspaceFolderPath: own }: AutomationStartRequest,
  project: Pick<RunProject, 'foldersFor'> | null,
  folders: WorkspaceFolders,
): WorkspaceFolders => {
  const { workspaceFolderPath: aiWorkspaceFolder, restrictToFolder: restrictAiToFolder } = folders
  if (!restrictToRunWorkspace)
    return project?.foldersFor({ aiWorkspaceFolder, restrictAiToFolder }) ?? folders
  return own && !restrictAiToFolder
    ? { workspaceFolderPath: own, restrictToFolder: true, newFileFolderPath: own }
    : folders
}
