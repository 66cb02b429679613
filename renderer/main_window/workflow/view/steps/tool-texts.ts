import type { TFunction } from 'i18next'
import { humanizeKey } from '#shared/lib'
import { recordedActions, recordedTitle } from '#shared/recorder'
import {
  isMcpToolName,
  isWorkflowTool,
  REPLY_TOOL,
  toolFacts,
  type WorkflowStatusUpdate,
} from '#shared/workflow'
import type { ShownStep } from '../../run-data/index.ts'
import { countSteps, type StepNode } from './nodes.ts'

/** Finds people's name for a tool. One from outside keeps its own, behind that of its connector. */
export const toolName = (t: TFunction, name: string): string => {
  if (isWorkflowTool(name)) return t(`common:workflowTools.${name}.title`)
  return isMcpToolName(name) ? toolFacts(name).title : name
}

/** Names what a tool was given. Tools from outside bring names of their own, in whatever language. */
export const argumentName = (t: TFunction, tool: string, name: string): string =>
  isWorkflowTool(tool) || recordedActions.some((action) => action === tool)
    ? t(`common:workflowTools.arguments.${name}`, humanizeKey(name))
    : humanizeKey(name)

/** Names a step that waits for the person, by what it would do. */
export const waitingTitle = (t: TFunction, { toolName: name, title }: ShownStep): string => {
  if (isMcpToolName(name)) return t('common:smartTasks.aiWorkflows.steps.waits', { title: toolName(t, name) })
  if (!isWorkflowTool(name)) return t('common:smartTasks.aiWorkflows.steps.waits', { title })
  return t([`common:workflowTools.${name}.waits`, 'common:smartTasks.aiWorkflows.steps.waits'], {
    title: toolName(t, name),
  })
}

/** Names a step by what it does or did. The main process writes its titles in English. */
export const toolTitle = (t: TFunction, step: ShownStep): string => {
  const { toolName: name, status, title } = step
  const recorded = recordedTitle(t, step)
  if (recorded) return recorded
  if (isMcpToolName(name)) return toolName(t, name)
  if (!isWorkflowTool(name) || name === REPLY_TOOL) return title
  return t(`common:workflowTools.${name}.${status === 'running' ? 'progress' : 'title'}`)
}

/** How many steps there were, how many of them failed, and how many the person didn't allow. */
export const stepsSummary = (t: TFunction, nodes: readonly StepNode[]): string => {
  const { made, failed, declined, outcome } = countSteps(nodes)
  if (outcome === 'declined') return t('common:smartTasks.aiWorkflows.steps.declined')
  let summary = t('common:smartTasks.aiWorkflows.steps.summary', { count: made })
  if (failed > 0)
    summary = t('common:smartTasks.aiWorkflows.steps.summaryWithFailures', { summary, count: failed })
  if (declined > 0)
    summary = t('common:smartTasks.aiWorkflows.steps.summaryWithDeclined', { summary, count: declined })
  return summary
}

/** Stands behind the title of a step at work that goes through something in pieces. */
export const chunkProgress = (
  t: TFunction,
  { currentChunk: current = 0, totalChunks: total = 0 }: WorkflowStatusUpdate,
): string =>
  current > 0 && total > 1
    ? ` — ${t('common:smartTasks.aiWorkflows.steps.chunkProgress', { current, total })}`
    : ''
