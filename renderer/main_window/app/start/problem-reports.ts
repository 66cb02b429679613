import { isRouteErrorResponse } from 'react-router'
import { sendFromRenderer } from '#renderer/messaging'

const applicationRelative = (stack: string | null | undefined): string | undefined =>
  stack?.replaceAll(new URL('.', document.baseURI).href, '')

const messageOf = (error: unknown): string => {
  if (error instanceof Error) return `${error.name}: ${error.message}`
  // An address without a page.
  if (isRouteErrorResponse(error)) return `${error.status} ${error.statusText}`
  return String(error)
}

/**
 * Tells the crash reporter, which is the main process's. Neither the page's texts and inputs nor pictures of it
 * ever go along: they show what people write, and who they are.
 */
export const reportProblem = (error: unknown, componentStack?: string | null): void =>
  sendFromRenderer('shell-report-problem', {
    message: messageOf(error),
    stack: error instanceof Error ? applicationRelative(error.stack) : undefined,
    componentStack: applicationRelative(componentStack),
  })

/** Reports what nobody caught; returns the function that ends it. */
export const startProblemReports = (): (() => void) => {
  const onError = (event: ErrorEvent) => reportProblem(event.error ?? event.message)
  const onRejection = (event: PromiseRejectionEvent) => reportProblem(event.reason)
  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  return () => {
    window.removeEventListener('error', onError)
    window.removeEventListener('unhandledrejection', onRejection)
  }
}
