import { handleIpcInvoke } from '#main/shell/ipc'
import type { BrowserAutomationService } from './browser-automation-service.ts'

/** Lets the windows read and work in the pages of the in-app browser. */
export class BrowserAutomationChannel {
  readonly #service: BrowserAutomationService

  constructor(service: BrowserAutomationService) {
    this.#service = service
  }

  initializeListeners(): void {
    const service = this.#service
    handleIpcInvoke('browser-automation-open', (_event, { url, show }) => ({
      tabId: service.openTab(url, show),
    }))
    handleIpcInvoke('browser-automation-show', (_event, isVisible) => service.setVisibility(isVisible))
    handleIpcInvoke('browser-automation-tabs', () => service.listTabs())
    handleIpcInvoke('browser-automation-markup', (_event, tabId) => service.getDom(tabId))
    handleIpcInvoke('browser-automation-all-markup', () => service.getAllDom())
    handleIpcInvoke('browser-automation-text', (_event, tabId) => service.getText(tabId))
    handleIpcInvoke('browser-automation-elements', (_event, tabId) => service.getInteractiveElements(tabId))
    handleIpcInvoke('browser-automation-click', (_event, { selector, tabId }) =>
      service.click(selector, tabId),
    )
    handleIpcInvoke('browser-automation-type', (_event, { selector, text, ...options }) =>
      service.type(selector, text, options),
    )
  }
}
