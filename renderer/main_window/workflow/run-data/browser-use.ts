import type { WorkflowStep } from '#shared/workflow'
import { extractResultUrls, pageLabel } from './addresses.ts'

const webTools = new Set([
  'web_search',
  'search_web_content',
  'search_google_drive',
  'create_google_doc',
  'create_google_sheet',
  'create_google_slides',
  'draft_gmail',
])
const pageTools = new Set(['open_webpage', 'open_in_default_browser'])

/** Ahead of the pages that a search has read. */
const SOURCES = 'Top sources:'

export interface ToolCall {
  readonly name?: string
  readonly args?: Readonly<Record<string, unknown>>
}

/** A page that a run has opened. */
export interface BrowserLink {
  readonly url: string
  readonly label: string
}

const stepUsedBrowser = ({ toolName = '', status }: WorkflowStep): boolean =>
  status === 'success' && webTools.has(toolName)

/** The pages that a step on the web has found. */
export const getStepOpenedPageUrls = (step: WorkflowStep): string[] => {
  const { toolName, resultSummary = '' } = step
  if (!stepUsedBrowser(step)) return []
  const sources = toolName === 'web_search' ? resultSummary.indexOf(SOURCES) : -1
  return extractResultUrls(resultSummary.slice(Math.max(0, sources)))
}

const addressOf = ({ name = '', args }: ToolCall): string[] => {
  const url = pageTools.has(name) && typeof args?.url === 'string' ? args.url.trim() : ''
  return /^https?:\/\//i.test(url) ? [url] : []
}

/** Every page of a run once, in the order in which they came up. */
export const getWorkflowBrowserLinks = (
  calls: readonly ToolCall[],
  steps: readonly WorkflowStep[],
): BrowserLink[] => {
  const urls = new Set([...calls.flatMap(addressOf), ...steps.flatMap(getStepOpenedPageUrls)])
  return [...urls].map((url) => ({ url, label: pageLabel(url) }))
}
