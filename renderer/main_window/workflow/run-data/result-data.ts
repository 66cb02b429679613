import { stripHelpLinks } from '#shared/help-links'
import { REPLY_TOOL, toolFacts, type WorkflowStep } from '#shared/workflow'
import { type BrowserLink, getWorkflowBrowserLinks, type NotedToolCall } from './browser-use.ts'
import {
  type FileTarget,
  type FolderTarget,
  getWorkflowFileTargets,
  getWorkflowFolderTargets,
} from './targets.ts'

/** What a run has brought. */
export interface WorkflowResultData {
  /** The text that it wrote, unless that went somewhere. */
  readonly producedOutput?: string
  readonly fileTargets: readonly FileTarget[]
  readonly folderTargets: readonly FolderTarget[]
  readonly browserLinks: readonly BrowserLink[]
}

const producedText = ({ toolName, producedContent = '' }: WorkflowStep): string =>
  toolName === REPLY_TOOL ? stripHelpLinks(producedContent) : producedContent

/** The last text that a run wrote, if nothing has taken it along since. */
const getWorkflowProducedOutput = (steps: readonly WorkflowStep[]): string | undefined => {
  const writer = steps.findLastIndex((step) => producedText(step).trim())
  const isDelivered = steps
    .slice(writer + 1)
    .some(({ toolName, status }) => status === 'success' && toolFacts(toolName).delivers)
  const step = steps[writer]
  return step && !isDelivered ? producedText(step) : undefined
}

/** Calls are those that are known besides the steps. */
export const getWorkflowResultData = (
  steps: readonly WorkflowStep[],
  calls: readonly NotedToolCall[] = [],
): WorkflowResultData => {
  const all = [...calls, ...steps.map(({ toolName, toolArgs }) => ({ name: toolName, args: toolArgs }))]
  return {
    producedOutput: getWorkflowProducedOutput(steps),
    fileTargets: getWorkflowFileTargets(steps),
    folderTargets: getWorkflowFolderTargets(steps),
    browserLinks: getWorkflowBrowserLinks(all, steps),
  }
}

export const hasWorkflowResultData = (result: WorkflowResultData): boolean =>
  Boolean(result.producedOutput) ||
  [result.fileTargets, result.folderTargets, result.browserLinks].some(({ length }) => length > 0)
