import type { WorkflowWorkerRequest } from '#main/workflowWorker'
import { type AccessibilityApp, isNorvanta } from '#shared/accessibility'
import { subscribe } from '#shared/events/main'

type ScreenReport = Extract<WorkflowWorkerRequest, { type: 'screen' }>

/** What the assistant's worker hears of a program in front; null for one of our own windows. */
export const screenReport = (
  change: ScreenReport['change'],
  app: AccessibilityApp | null,
): ScreenReport | null => {
  if (!app || isNorvanta(app.appName)) return null
  const { appName, name: title, domain } = app
  return { type: 'screen', change, state: { appName, title, ...(domain && { domain }) } }
}

/** Tells of every program, window and page to which the person or the assistant goes. */
export const reportScreenChanges = (tell: (report: ScreenReport) => unknown): void => {
  const pass = (change: ScreenReport['change'], app: AccessibilityApp | null) => {
    const report = screenReport(change, app)
    if (report) tell(report)
  }
  subscribe('accessibilityAppChange', ({ currentApp }) => pass('app', currentApp))
  subscribe('accessibilityViewChange', ({ element }) => pass('view', element))
}
