import { fileNameFromPath } from '#shared/files'
import type { WorkflowStep } from '#shared/workflow'

/** A folder that a run has worked in. */
export interface FolderTarget {
  readonly path: string
  readonly name: string
}

/** A file or folder that a run has made. */
export interface FileTarget extends FolderTarget {
  readonly isDirectory: boolean
}

/** Which argument of a tool names what it writes. */
const writingTools: Readonly<Record<string, string>> = {
  write_user_file: 'filePath',
  edit_user_file: 'filePath',
  append_to_file: 'filePath',
  create_directory: 'dirPath',
  move_path: 'destination',
  copy_path: 'destination',
}

/** The same for what it looks into. */
const readingTools: Readonly<Record<string, string>> = {
  list_directory: 'dirPath',
  search_files: 'directory',
  search_in_files: 'directory',
  read_user_file: 'filePath',
}

const argumentOf = (tools: Readonly<Record<string, string>>, { toolName = '', toolArgs }: WorkflowStep) => {
  const value = Object.hasOwn(tools, toolName) && toolArgs?.[tools[toolName] ?? '']
  return typeof value === 'string' ? value.trim() : ''
}

/** With either separator, and as a path that can be opened. */
const parentOf = (path: string): string => {
  const inner = path.trim().replace(/[\\/]+$/, '')
  const end = Math.max(inner.lastIndexOf('/'), inner.lastIndexOf('\\'))
  // The top folder is its separator.
  return end === 0 || inner[end - 1] === ':' ? inner.slice(0, end + 1) : inner.slice(0, Math.max(0, end))
}

const targetAt = (path: string): FolderTarget => ({ path, name: fileNameFromPath(path) })

export const getStepFileTarget = (step: WorkflowStep): FileTarget | undefined => {
  const { toolName = '', status, producedFilePath, producedIsDirectory = false } = step
  if (status !== 'success' || !Object.hasOwn(writingTools, toolName)) return undefined
  const produced = producedFilePath?.trim()
  const path = produced || argumentOf(writingTools, step)
  if (!path) return undefined
  return { ...targetAt(path), isDirectory: produced ? producedIsDirectory : toolName === 'create_directory' }
}

export const getStepFolderTarget = (step: WorkflowStep): FolderTarget | undefined => {
  const argument = step.status === 'success' ? argumentOf(readingTools, step) : ''
  const path = step.toolName === 'read_user_file' ? parentOf(argument) : argument
  return path ? targetAt(path) : undefined
}

/** What a run has made. A path that it has written twice keeps its place, with what the last step says of it. */
export const getWorkflowFileTargets = (steps: readonly WorkflowStep[]): FileTarget[] => {
  const targets = new Map<string, FileTarget>()
  for (const step of steps) {
    const target = getStepFileTarget(step)
    if (target) targets.set(target.path, target)
  }
  return [...targets.values()]
}

/** Where a run has worked: also the folders of what it has made. */
export const getWorkflowFolderTargets = (steps: readonly WorkflowStep[]): FolderTarget[] => {
  const targets = new Map<string, FolderTarget>()
  for (const step of steps) {
    const file = getStepFileTarget(step)
    const path = file ? parentOf(file.path) : getStepFolderTarget(step)?.path
    if (path && !targets.has(path)) targets.set(path, targetAt(path))
  }
  return [...targets.values()]
}
