import type { BrowserWindow, WebContents } from 'electron'
import { createLogger } from '#main/node'
import { PageField, QUESTION, type WatchMemory, type WatchMessage } from '#main/pageWatchWorker'
import { systemClock, wait, withTimeout } from '#shared/lib'

const logger = createLogger('[PageWatch]:')

const ASK_EVERY_MS = 250
/** A longer text is as much work as several news: a page may have an address of two million characters. */
const CHARACTERS_OF_ONE = 50_000
/** A window that closes while it is asked never answers. */
const ANSWER_LIMIT_MS = 10_000

/** The thread that can end a page while this one stands still. */
interface Watcher {
  postMessage(message: WatchMessage): void
}

interface Parts {
  readonly startWatcher: (memory: WatchMemory) => Watcher
  /** Norvanta's own, as far as they are open. */
  readonly ownWindows: () => readonly (BrowserWindow | null)[]
}

/** Facts of a page that is watched. */
export interface WatchedPage {
  /** The page wants something, which may be one of many times. */
  noteNews(): void
  /** Whether its process was ended since it held Norvanta up. */
  readonly isEnded: boolean
}

const memoryFor = (fields: number): WatchMemory =>
  new Int32Array(new SharedArrayBuffer(fields * Int32Array.BYTES_PER_ELEMENT))

/**
 * Sees to it that no web page holds Norvanta up. As long as something is heard of one, our windows are asked whether
 * they still answer; a thread beside this one ends the page that keeps the answer from coming.
 */
export class PageWatch {
  readonly #parts: Parts
  readonly #memory = memoryFor(1)
  #watcher: Watcher | undefined
  #isAsking = false
  #hasNews = false

  constructor(parts: Parts) {
    this.#parts = parts
  }

  follow(contents: WebContents): WatchedPage {
    const page = memoryFor(Object.keys(PageField).length)
    const isEnded = () => Atomics.load(page, PageField.isEnded) === 1
    const noteNews = (text = '') => {
      // What still comes of a page that was ended is old.
      if (isEnded() || contents.isDestroyed()) return
      Atomics.add(page, PageField.news, 1 + Math.floor(text.length / CHARACTERS_OF_ONE))
      Atomics.store(page, PageField.processId, contents.getOSProcessId())
      void this.#askWindows()
    }
    contents.on('did-navigate', (_event, url) => {
      Atomics.store(page, PageField.isEnded, 0)
      noteNews(url)
    })
    contents.on('did-navigate-in-page', (_event, url) => noteNews(url))
    contents.on('page-title-updated', (_event, title) => noteNews(title))
    contents.on('page-favicon-updated', (_event, icons) => noteNews(icons.join('')))
    contents.on('render-process-gone', () => void Atomics.store(page, PageField.processId, 0))
    contents.on('destroyed', () => this.#watcher?.postMessage({ id: contents.id }))
    this.#watcher ??= this.#parts.startWatcher(this.#memory)
    this.#watcher.postMessage({ id: contents.id, page })
    return {
      noteNews: () => noteNews(),
      get isEnded() {
        return isEnded()
      },
    }
  }

  async #askWindows(): Promise<void> {
    this.#hasNews = true
    if (this.#isAsking) return
    this.#isAsking = true
    for (let question = 1; this.#hasNews; question++) {
      this.#hasNews = false
      Atomics.store(this.#memory, QUESTION, question)
      await withTimeout(this.#askAny(), ANSWER_LIMIT_MS).catch(() => logger.warn('No window answers'))
      Atomics.store(this.#memory, QUESTION, 0)
      await wait(systemClock, ASK_EVERY_MS)
    }
    this.#isAsking = false
  }

  /** Each has a process of its own, and may be busy with itself. */
  #askAny(): Promise<unknown> {
    const asked = this.#parts
      .ownWindows()
      .flatMap((window) => (window && !window.isDestroyed() ? [window.webContents] : []))
      .filter((contents) => !contents.isCrashed())
      .map((contents) => contents.executeJavaScript('0'))
    // A page that refuses to answer was reached as well.
    return Promise.any(asked).catch(() => undefined)
  }
}
