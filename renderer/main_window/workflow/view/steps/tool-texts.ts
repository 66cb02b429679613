import type { TFunction } from 'i18next'
import {
  isMcpToolName,
  isWorkflowTool,
  REPLY_TOOL,
  toolFacts,
  type WorkflowStatusUpdate,
} from '#shared/workflow'
import type { ShownStep } from '../../run-data/index.ts'
import { countFailures, countSteps, type StepNode } from './nodes.ts'

/** Finds people's name for a tool. One from outside keeps its own, behind that of its connector. */
export const toolName = (t: TFunction, name: string): string => {
  if (isWorkflowTool(name)) return t(`common:workflowTools.${name}.title`)
  return isMcpToolName(name) ? toolFacts(name).title : name
}

/** Names a step that waits for the person, by what it would do. */
export const waitingTitle = (t: TFunction, { toolName: name, title }: ShownStep): string => {
  if (isMcpToolName(name)) return t('common:smartTasks.aiWorkflows.steps.waits', { title: toolName(t, name) })
  if (!isWorkflowTool(name)) return t('common:smartTasks.aiWorkflows.steps.waits', { title })
  return t([`common:workflowTools.${name}.waits`, 'common:smartTasks.aiWorkflows.steps.waits'], {
    title: toolName(t, name),
  })
}

/** Names a step by what it does or did. The main process writes its titles in English. */
export const toolTitle = (t: TFunction, { toolName: name, status, title }: ShownStep): string => {
  if (isMcpToolName(name)) return toolName(t, name)
  if (!isWorkflowTool(name) || name === REPLY_TOOL) return title
  return t(`common:workflowTools.${name}.${status === 'running' ? 'progress' : 'title'}`)
}

/** How many steps there were, and how many of them failed. */
export const stepsSummary = (t: TFunction, nodes: readonly StepNode[]): string => {
  const summary = t('common:smartTasks.aiWorkflows.steps.summary', { count: countSteps(nodes) })
  const count = countFailures(nodes)
  return count > 0
    ? t('common:smartTasks.aiWorkflows.steps.summaryWithFailures', { summary, count })
    : summary
}

/** Stands behind the title of a step at work that goes through something in pieces. */
export const chunkProgress = (
  t: TFunction,
  { currentChunk: current = 0, totalChunks: total = 0 }: WorkflowStatusUpdate,
): string =>
  current > 0 && total > 1
    ? ` — ${t('common:smartTasks.aiWorkflows.steps.chunkProgress', { current, total })}`
    : ''
