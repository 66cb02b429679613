import { type Clock, systemClock, wait } from '#shared/lib'
import { isBrowserApp } from './browser-app.ts'

export interface UiState {
  readonly appName?: string
  readonly title?: string
  /** Of the web page in front. */
  readonly domain?: string
}

/** A page or window goes on changing for a moment after it was told. */
const SETTLE_MS = 250

/** Keeps what is in front, and lets somebody who has acted wait for what comes of it. */
export class UiStateTracker {
  readonly #clock: Clock
  readonly #waiters = new Set<() => void>()
  #state: UiState = {}
  #changeCount = 0

  constructor(clock: Clock = systemClock) {
    this.#clock = clock
  }

  get current(): UiState {
    return { ...this.#state }
  }

  get changeCount(): number {
    return this.#changeCount
  }

  appChanged({ appName, title, domain }: UiState): void {
    this.#change({ appName, title, domain })
  }

  viewChanged({ title = this.#state.title, domain }: Omit<UiState, 'appName'>): void {
    this.#change({ appName: this.#state.appName, title, domain })
  }

  /** True when something has changed since that count, false when nothing does in time. */
  async waitForChange(seenCount: number, timeoutMs: number): Promise<boolean> {
    if (this.#changeCount === seenCount) await this.#nextChange(timeoutMs)
    if (this.#changeCount === seenCount) return false
    await wait(this.#clock, SETTLE_MS)
    return true
  }

  #change(state: UiState): void {
    this.#state = state
    this.#changeCount++
    for (const wake of [...this.#waiters]) wake()
  }

  #nextChange(timeoutMs: number): Promise<void> {
    return new Promise((resolve) => {
      const wake = () => {
        cancel()
        this.#waiters.delete(wake)
        resolve()
      }
      const cancel = this.#clock.after(timeoutMs, wake)
      this.#waiters.add(wake)
    })
  }
}

const quoted = (title: string | undefined): string => (title ? ` — "${title}"` : '')

export const describeUiState = ({ appName, title, domain }: UiState): string => {
  if (!appName) return title ? `"${title}"` : 'the current app'
  const place = domain && isBrowserApp(appName) ? ` on ${domain}` : ''
  return `${appName}${place}${title?.toLowerCase() === appName.toLowerCase() ? '' : quoted(title)}`
}

/** Says what became different; null when it isn't worth a sentence. */
export const describeUiChange = (before: UiState, after: UiState): string | null => {
  const { appName = '', title, domain } = after
  if (appName && appName !== before.appName) return `Now in ${describeUiState(after)}.`
  if (domain && domain !== before.domain) return `The page changed to ${domain}${quoted(title)}.`
  if (!title || title === before.title) return null
  return isBrowserApp(appName)
    ? `The page is now "${title}".`
    : `The window is now "${title}" (a new window or dialog may have opened).`
}
