/**
 * The browser of Norvanta's own: its tabs, and the pages in them.
 *
 * For others:
 * - `BrowserAutomationService`: searching the web, and reading and working in its pages by program
 */

export { BrowserAutomationChannel, BrowserAutomationService } from './automation/index.ts'
export { BrowserTabChannel } from './browser-tab-channel.ts'
export { registerBrowserRequests } from './requests.ts'
export { PageWatch } from './watch/page-watch.ts'
