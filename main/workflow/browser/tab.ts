import type { WebContents, WebContentsView } from 'electron'
import type { BrowserTabState } from '#shared/browser'
import { i18n } from '#shared/localization'

/** The place of a web page in the window, and the page itself, which may end before it. */
export interface TabPage {
  readonly view: WebContentsView
  readonly contents: WebContents
}

/** Without a page it is a home tab. */
export interface Tab {
  readonly tabId: string
  page?: TabPage
  /** The address of the page's first icon. */
  favicon?: string
  isPlayingAudio: boolean
  /** A film or the like covers the whole window. */
  isFullScreen: boolean
}

export const livePage = ({ page }: Tab): WebContents | undefined =>
  page?.contents.isDestroyed() ? undefined : page?.contents

export const stateOf = (tab: Tab): BrowserTabState => {
  const contents = livePage(tab)
  const { tabId, favicon, isPlayingAudio } = tab
  if (!contents)
    return {
      tabId,
      url: '',
      title: i18n.t('common:workspace.browser.home.tabTitle'),
      isLoading: false,
      canGoBack: false,
      canGoForward: false,
      isMuted: true,
      isPlayingAudio: false,
      isHome: true,
    }
  return {
    tabId,
    url: contents.getURL(),
    title: contents.getTitle(),
    ...(favicon && { favicon }),
    isLoading: contents.isLoading(),
    canGoBack: contents.navigationHistory.canGoBack(),
    canGoForward: contents.navigationHistory.canGoForward(),
    isMuted: contents.isAudioMuted(),
    isPlayingAudio,
    isHome: false,
  }
}
