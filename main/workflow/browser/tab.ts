import type { WebContents, WebContentsView } from 'electron'
import type { BrowserTabState } from '#shared/browser'
import { i18n } from '#shared/localization'
import type { Presses } from './pages/presses.ts'
import type { WatchedPage } from './watch/page-watch.ts'

/** The place of a web page in the window, and the page itself, which may end before it. */
export interface TabPage {
  readonly view: WebContentsView
  readonly contents: WebContents
  readonly presses: Presses
  readonly watched: WatchedPage
}

export interface TabOrigin {
  /** The first of the pages that led here by opening tabs, by the id of its tab. */
  readonly openedBy?: string
  /** The assistant opened it where nobody saw it. */
  readonly isQuiet?: boolean
}

/** Without a page it is a home tab. */
export interface Tab extends TabOrigin {
  readonly tabId: string
  page?: TabPage
  /** The address of the page's first icon. */
  favicon?: string
  /** When its page was last loaded again after its process had ended. */
  revivedAt?: number
  /** Why nothing of its page can be seen until that is loaded again. */
  problem?: BrowserTabState['problem']
  isPlayingAudio: boolean
  /** The person has written something in its page. */
  isWrittenIn?: boolean
  /** A film or the like covers the whole window. */
  isFullScreen: boolean
}

export const livePage = ({ page }: Tab): WebContents | undefined =>
  page?.contents.isDestroyed() ? undefined : page?.contents

/** Without a name in front of the site's own, which could pass for that, and without a password. */
const shownAddress = (address: string): string => {
  if (!URL.canParse(address)) return address
  return Object.assign(new URL(address), { username: '', password: '' }).href
}

export const stateOf = (tab: Tab): BrowserTabState => {
  const contents = livePage(tab)
  const { tabId, favicon, isPlayingAudio, problem } = tab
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
    url: shownAddress(contents.getURL()),
    title: contents.getTitle(),
    ...(favicon && { favicon }),
    ...(problem && { problem }),
    isLoading: contents.isLoading(),
    canGoBack: contents.navigationHistory.canGoBack(),
    canGoForward: contents.navigationHistory.canGoForward(),
    isMuted: contents.isAudioMuted(),
    isPlayingAudio,
    isHome: false,
  }
}
