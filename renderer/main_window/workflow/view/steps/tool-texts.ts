import type { TFunction } from 'i18next'
import { isWorkflowTool, REPLY_TOOL } from '#shared/workflow'
import type { ShownStep } from '../../run-data/index.ts'

/** What people call a tool. One from outside keeps its own name. */
export const toolName = (t: TFunction, name: string): string =>
  isWorkflowTool(name) ? t(`common:workflowTools.${name}.title`) : name

/** What a step does or did. The main process writes its titles in English. */
export const toolTitle = (t: TFunction, { toolName: name, status, title }: ShownStep): string => {
  if (!isWorkflowTool(name) || name === REPLY_TOOL) return title
  return t(`common:workflowTools.${name}.${status === 'running' ? 'progress' : 'title'}`)
}
