/** The browser of Norvanta's own: its tabs, and the pages in them. */

export { BrowserAutomationChannel, BrowserAutomationService } from './automation/index.ts'
export { BrowserTabChannel } from './browser-tab-channel.ts'
export { registerBrowserRequests } from './requests.ts'
export { PageWatch } from './watch/page-watch.ts'
