import type { WorkflowHostCalls } from '#main/workflowWorker'
import type { BrowserAutomationService } from '../browser/index.ts'
import type { HostAnswers } from './answers.ts'

type BrowserCall = Extract<keyof WorkflowHostCalls, `browser-${string}`>

export interface BrowserCallsParts {
  readonly browser: BrowserAutomationService
  /** Whether the person wants to watch what the assistant does there. */
  readonly isShown: () => boolean
}

/** The in-app browser, as the assistant works in it. */
export const browserCalls = (
  { browser, isShown }: BrowserCallsParts,
  signal: AbortSignal,
  run: AbortSignal,
): HostAnswers<Pick<WorkflowHostCalls, BrowserCall>> => {
  const options = () => ({ show: isShown(), signal, run })
  return {
    'browser-open': (url) => browser.openUrl(url, options()),
    'browser-show': (isVisible, tabId) => browser.setVisibility(isVisible, tabId),
    'browser-read-text': (tabId) => browser.getText(tabId),
    'browser-type': (selector, text, more) => browser.type(selector, text, more),
    'browser-insert-text': (text, tabId) => browser.insertText(text, tabId),
    'browser-answer': (query) => browser.answerFromSearch(query, options()),
    'browser-research': (query, count) => browser.researchAndAggregate(query, count, options()),
    'browser-open-externally': (tabId, url) => browser.openCurrentExternal(tabId, url),
    'browser-search-externally': (query) => browser.searchExternal(query),
  }
}
