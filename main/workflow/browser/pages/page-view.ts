import type { WebContentsView, WebContentsViewConstructorOptions } from 'electron'
import { isWebAddress } from '#shared/lib'
import type { TabPage } from '../tab.ts'
import type { PageWatch } from '../watch/page-watch.ts'
import { explainFailures } from './failed-page.ts'
import { Presses } from './presses.ts'

export type ViewClass = new (options?: WebContentsViewConstructorOptions) => WebContentsView

/** Keeps a page that somebody else wrote on the web: it can reach no file, no other program and not our own page. */
const keepOnWeb = ({ contents, presses, watched }: TabPage, openTab: (url: string) => void): void => {
  const refuse = (event: { readonly url: string; preventDefault(): void }) => {
    if (!isWebAddress(event.url)) event.preventDefault()
  }
  contents.on('will-navigate', refuse)
  contents.on('will-redirect', refuse)
  contents.setWindowOpenHandler(({ url }) => {
    watched.noteNews()
    if (isWebAddress(url)) void presses.openTab(() => openTab(url))
    return { action: 'deny' }
  })
  // Nobody is asked whether the page may be left, and it would hold people fast without a word.
  contents.on('will-prevent-unload', (event) => event.preventDefault())
}

interface PageOptions {
  readonly partition: string
  /** Shows no messages: they would come up before people out of nowhere, in the name of Norvanta. */
  readonly isQuiet: boolean | undefined
  readonly openTab: (url: string) => void
  readonly watch: Pick<PageWatch, 'follow'>
}

/** An empty place for a web page. It makes no sound until somebody wants to hear it. */
export const createPage = (
  View: ViewClass,
  { partition, isQuiet = false, openTab, watch }: PageOptions,
): TabPage => {
  const view = new View({
    webPreferences: {
      partition,
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      // The assistant works in pages that nobody sees.
      backgroundThrottling: false,
      disableDialogs: isQuiet,
      // A page can't hold people fast with one message after the other.
      safeDialogs: true,
    },
  })
  // The view forgets its page when that ends.
  const contents = view.webContents
  const page = { view, contents, presses: new Presses(contents), watched: watch.follow(contents) }
  contents.setAudioMuted(true)
  keepOnWeb(page, openTab)
  explainFailures(contents)
  return page
}
