import { localComputer } from '#main/node'
import type { WorkspaceFolders } from '#shared/ipc'
import { formatScopeGuidanceForPrompt, PathScope, scopeOfSettings } from '#shared/path-scope'

/** What the model is told of where it may work. */
export const getWorkspaceScopeGuidance = (folders: WorkspaceFolders): string =>
  formatScopeGuidanceForPrompt(new PathScope(localComputer()), scopeOfSettings(folders))
