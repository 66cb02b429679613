import { fileNameFromPath } from '#shared/files'
import { toolFacts, type WorkflowStep } from '#shared/workflow'

/** A folder that a run has worked in. */
export interface FolderTarget {
  readonly path: string
  readonly name: string
}

/** A file or folder that a run has made. */
export interface FileTarget extends FolderTarget {
  readonly isDirectory: boolean
}

const argumentOf = ({ toolArgs }: WorkflowStep, name: string | undefined): string => {
  const value = name && toolArgs?.[name]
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
  const { toolName, status, producedFilePath, producedIsDirectory = false } = step
  const { writes } = toolFacts(toolName)
  if (status !== 'success' || !writes) return undefined
  const produced = producedFilePath?.trim()
  const path = produced || argumentOf(step, writes)
  if (!path) return undefined
  return { ...targetAt(path), isDirectory: produced ? producedIsDirectory : writes === 'dirPath' }
}

export const getStepFolderTarget = (step: WorkflowStep): FolderTarget | undefined => {
  const { reads } = toolFacts(step.toolName)
  const argument = step.status === 'success' ? argumentOf(step, reads) : ''
  const path = reads === 'filePath' ? parentOf(argument) : argument
  return path ? targetAt(path) : undefined
}

/** Finds the files that a run has made. One that it wrote twice keeps its place, with the last step's words. */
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
