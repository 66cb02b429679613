import type { WebContents } from 'electron'
import { LOAD_ABORTED } from '#main/shell/page'
import type { Clock } from '#shared/lib'

interface Limits {
  readonly timeoutMs: number
  readonly clock: Clock
  readonly signal?: AbortSignal
}

/** What the network had against it, such as "ERR_INTERNET_DISCONNECTED"; null for a page that came, or is late. */
export type LoadProblem = string | null

const isReady = (contents: WebContents): boolean => !['', 'about:blank'].includes(contents.getURL())

/** Waits until the page has loaded, has failed or takes too long. Never fails: whatever it shows then has to do. */
export const waitForLoad = (contents: WebContents, limits: Limits): Promise<LoadProblem> => {
  const { timeoutMs, clock, signal } = limits
  if (signal?.aborted || (!contents.isLoading() && isReady(contents))) return Promise.resolve(null)
  return new Promise((resolve) => {
    const end = (problem: LoadProblem) => {
      cancelTimer()
      signal?.removeEventListener('abort', giveUp)
      contents.off('did-stop-loading', stopped)
      contents.off('did-fail-load', failed)
      contents.off('did-fail-provisional-load', failed)
      contents.off('destroyed', giveUp)
      resolve(problem)
    }
    const giveUp = () => end(null)
    let isAborted = false
    const stopped = () => {
      if (isReady(contents)) end(null)
      else if (isAborted) end('ERR_ABORTED')
    }
    const failed = (_event: unknown, code: number, name: string, _url: string, isMainFrame: boolean) => {
      if (!isMainFrame) return
      if (code === LOAD_ABORTED) isAborted = true
      else end(name || `network error ${code}`)
    }
    const cancelTimer = clock.after(timeoutMs, giveUp)
    signal?.addEventListener('abort', giveUp)
    contents.on('did-stop-loading', stopped)
    contents.on('did-fail-load', failed)
    contents.on('did-fail-provisional-load', failed)
    contents.on('destroyed', giveUp)
  })
}
