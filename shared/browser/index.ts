/** The browser of Norvanta's own, which the assistant and people use: what its window and the main process share. */
export {
  BROWSER_CHROME_HEIGHT,
  BROWSER_MACOS_TRAFFIC_LIGHT_INSET,
  BROWSER_TITLE_BAR_HEIGHT,
  BROWSER_WINDOWS_CONTROLS_INSET,
} from './chrome.ts'
export type { FoundLink, PageTools } from './page-tools.ts'
export type {
  BrowserTabState,
  BrowserTabSummary,
  ElementAction,
  ExternalOpen,
  OpenedPage,
  PageElement,
  PageMarkup,
  PageText,
  ResearchArticle,
  ResearchResult,
  WebSearchAnswer,
} from './records.ts'
