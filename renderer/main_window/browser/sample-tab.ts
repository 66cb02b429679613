import type { BrowserTabState } from '#shared/browser'

/** A tab with a silent page that has loaded, but for what is said of it. */
export const sampleTab = (tabId: string, more: Partial<BrowserTabState> = {}): BrowserTabState => ({
  tabId,
  url: `https://${tabId}.test/`,
  title: tabId,
  isLoading: false,
  canGoBack: false,
  canGoForward: false,
  isMuted: true,
  isPlayingAudio: false,
  isHome: false,
  ...more,
})
