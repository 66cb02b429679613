import type { WorkspaceFolders } from '#shared/ipc'
import { formatScopeGuidanceForPrompt, PathScope, scopeOfSettings } from '#shared/path-scope'
import { thisComputer } from './this-computer.ts'

/** What the model is told of where it may work. */
export const getWorkspaceScopeGuidance = (folders: WorkspaceFolders): string =>
  formatScopeGuidanceForPrompt(new PathScope(thisComputer()), scopeOfSettings(folders))
