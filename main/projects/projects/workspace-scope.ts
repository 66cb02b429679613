import { localComputer } from '#main/node'
import { PathScope, type ScopeContext } from '#shared/path-scope'
import type { Project } from '#shared/projects'
import type { LocalAppSettings } from '#shared/settings'

/**
 * Where the assistant works in a chat of the project. Null when the project has no folder, or one outside the folder
 * that the person never lets the assistant leave: then their settings hold.
 */
export const resolveProjectWorkspaceScope = (
  project: Pick<Project, 'workingDirectory' | 'restrictToWorkingDirectory'>,
  settings: Pick<LocalAppSettings, 'aiWorkspaceFolder' | 'restrictAiToFolder'>,
): ScopeContext | null => {
  const folder = project.workingDirectory?.trim()
  if (!folder) return null
  const boundary = (settings.restrictAiToFolder && settings.aiWorkspaceFolder?.trim()) || null
  if (boundary && !new PathScope(localComputer()).isAllowedIn(folder, boundary)) return null
  return {
    workspaceFolderPath: folder,
    restrictToFolder: boundary !== null || project.restrictToWorkingDirectory,
    newFileFolderPath: folder,
  }
}
