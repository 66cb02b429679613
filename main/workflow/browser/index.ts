/** The browser of Norvanta's own: its tabs, and the pages in them. */
export type { BrowserTabs } from './browser-tabs.ts'
