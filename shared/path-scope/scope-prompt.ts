import type { ScopeContext } from './computer.ts'
import type { PathScope } from './path-scope.ts'

/** One line that tells where the agent's tools may go. */
export const formatScopeForPrompt = (paths: PathScope, scope: ScopeContext): string => {
  const { workspaceFolderPath: folder, restrictToFolder } = scope
  const place = !folder
    ? 'Full filesystem (no workspace folder selected)'
    : restrictToFolder
      ? `Restricted to workspace folder: ${folder}`
      : `Workspace folder: ${folder} (full filesystem allowed)`
  return `${place}. New files default to: ${paths.getDefaultNewFileDir(scope)}`
}

const forRestrictedFolder = [
  '- This workspace folder is a hard boundary: your file and command tools can ONLY reach paths inside it. Anything outside is inaccessible and will be denied.',
  '- The material for this task is IN this folder. Answer from these files: start with list_directory (and search_files / search_in_files) to find the relevant document, then read or analyze it.',
  "- Do NOT use web_search or search_web_content for anything the folder could answer, and never before you have looked in it — a figure about the folder's subject comes from the folder, not the internet. Say the files do not contain it rather than searching for a substitute.",
  '- Do NOT offer, suggest, or ask the user to choose folders outside it (e.g. Documents, Downloads, Desktop) — they are unavailable here. Never present them as request_user_input options.',
]
const forOpenFolder = [
  '- This workspace folder is your DEFAULT working location, not a limit: you MAY still read, write, and run commands elsewhere on the computer (Documents, Downloads, etc.) when the task or user calls for it.',
  '- When the user does not specify a location, prefer the workspace folder; only go outside it when there is a clear reason.',
]
const forWholeComputer = [
  '- You have access to the whole computer. When the user does not specify a location, use sensible defaults rather than asking, and let new files fall in the default new-files location above.',
]
const forNewFiles =
  '- For a NEW file, pass ONLY the file name (e.g. "summary.docx") so it lands in the default new-files location above; include a folder path only when the user explicitly names one — do NOT prepend a folder on your own.'

/** What the agent is told of its scope before it begins. */
export const formatScopeGuidanceForPrompt = (paths: PathScope, scope: ScopeContext): string => {
  const guidance = !scope.workspaceFolderPath
    ? forWholeComputer
    : scope.restrictToFolder
      ? forRestrictedFolder
      : forOpenFolder
  return [formatScopeForPrompt(paths, scope), ...guidance, forNewFiles].join('\n')
}
