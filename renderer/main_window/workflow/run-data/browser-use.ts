import { isMcpToolName, SOURCES_HEADER, toolFacts, type WorkflowStep } from '#shared/workflow'
import { extractResultUrls, pageLabel } from './addresses.ts'

export interface NotedToolCall {
  readonly name?: string
  readonly args?: Readonly<Record<string, unknown>>
}

/** A page that a run has opened. One without an address stands for pages that nobody noted. */
export interface BrowserLink {
  readonly url?: string
  readonly label?: string
}

export const stepUsedBrowser = ({ toolName, status }: WorkflowStep): boolean =>
  status === 'success' && toolFacts(toolName).browses === 'unseen'

/** The pages that a step on the web has found. */
const getStepOpenedPageUrls = (step: WorkflowStep): string[] => {
  const { toolName, resultSummary = '' } = step
  if (!stepUsedBrowser(step)) return []
  const sources = toolName === 'web_search' ? resultSummary.indexOf(SOURCES_HEADER) : -1
  return extractResultUrls(resultSummary.slice(Math.max(0, sources)))
}

/** What the result of a step names, and all pages that the assistant had open with that. */
export const getStepPages = (
  step: WorkflowStep,
  resultText: string,
): { readonly sources: readonly string[]; readonly session?: readonly string[] } => {
  const sources = extractResultUrls(resultText)
  // An outside tool opens no page in the assistant's browser.
  if (isMcpToolName(step.toolName)) return { sources }
  return { sources, session: [...new Set([...getStepOpenedPageUrls(step), ...sources])] }
}

const addressOf = ({ name, args }: NotedToolCall): string[] => {
  const url = toolFacts(name).browses === 'url' && typeof args?.url === 'string' ? args.url.trim() : ''
  return /^https?:\/\//i.test(url) ? [url] : []
}

/** Every page of a run once, in the order in which they came up. */
export const getWorkflowBrowserLinks = (
  calls: readonly NotedToolCall[],
  steps: readonly WorkflowStep[],
): BrowserLink[] => {
  const urls = new Set([...calls.flatMap(addressOf), ...steps.flatMap(getStepOpenedPageUrls)])
  if (urls.size === 0 && steps.some(stepUsedBrowser)) return [{}]
  return [...urls].map((url) => ({ url, label: pageLabel(url) }))
}
