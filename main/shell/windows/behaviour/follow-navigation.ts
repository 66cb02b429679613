import type { WebContents } from 'electron'
import { isOwnPage } from '#main/shell/page'
import { isWebAddress } from '#shared/lib'

/** A page that doesn't answer leaves a person in front of nothing: after this time it counts as failed. */
export const ANSWER_TIMEOUT_MS = 20_000
const TIMED_OUT = { errorCode: -7, errorDescription: 'ERR_TIMED_OUT' }

export interface LoadFailure {
  readonly url: string
  readonly errorCode: number
  readonly errorDescription: string
}

interface Followers {
  /** The page is at this address of our own interface. */
  readonly onOwnPage: (url: string) => void
  readonly onLoadFailure: (failure: LoadFailure) => void
}

/** Follows where a window's page goes: within the interface, out to the sign-in, and back. */
export const followNavigation = (contents: WebContents, { onOwnPage, onLoadFailure }: Followers): void => {
  let answerTimer: NodeJS.Timeout | undefined
  const stopWaiting = () => clearTimeout(answerTimer)
  const awaitAnswer = (url: string) => {
    stopWaiting()
    if (!isWebAddress(url)) return
    answerTimer = setTimeout(() => {
      contents.stop()
      onLoadFailure({ url, ...TIMED_OUT })
    }, ANSWER_TIMEOUT_MS)
  }

  contents.on('did-start-navigation', ({ url, isMainFrame, isSameDocument }) => {
    if (isMainFrame && !isSameDocument) awaitAnswer(url)
  })
  contents.on('did-redirect-navigation', ({ url, isMainFrame }) => {
    if (isMainFrame) awaitAnswer(url)
  })
  contents.on('did-navigate', (_event, url) => {
    stopWaiting()
    if (isOwnPage(url)) onOwnPage(url)
  })
  contents.on('did-navigate-in-page', (_event, url, isMainFrame) => {
    if (isMainFrame && isOwnPage(url)) onOwnPage(url)
  })
  contents.on('did-fail-load', (_event, errorCode, errorDescription, url, isMainFrame) => {
    if (!isMainFrame) return
    stopWaiting()
    onLoadFailure({ url, errorCode, errorDescription })
  })
  // A load may also end without a page: a download, or an address that goes to another program.
  contents.on('did-stop-loading', stopWaiting)
  contents.on('destroyed', stopWaiting)

  // An outside page must not hold the window with a question that the framework never shows.
  contents.on('will-prevent-unload', (event) => {
    if (!isOwnPage(contents.getURL())) event.preventDefault()
  })
}
