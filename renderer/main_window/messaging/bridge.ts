import type { Bridge, PageValues } from '#shared/ipc'

declare global {
  interface Window {
    /** Set before the page's own scripts run, and only on the application's own page. */
    readonly norvanta?: Bridge
  }
}

export const bridge = (): Bridge => {
  if (!window.norvanta) throw new Error('This page is not shown by Norvanta')
  return window.norvanta
}

/** What the main process told this page when it loaded. */
export const pageValues = (): PageValues => bridge().page
