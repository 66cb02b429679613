import type { BrowserWindow } from 'electron'
import { createLogger } from '#main/node'
import { subscribe } from '#shared/events/main'

const logger = createLogger('[KeyboardHandover]:')
/** As long as nobody tells when people go to another window. */
const LOOK_INTERVAL_MS = 100
/** Some of those that people were in before may have closed. */
const LONGEST_MEMORY = 20

/** What the system tells of all windows, by their numbers. */
interface SystemWindows {
  /** The window in front; 0 for none, and for what people only pass on their way. */
  workingWindow(): number
  /** False when it has gone. */
  returnToWindow(window: number): boolean
  /** Lets this process bring a window forward although another program is in front. */
  claimFront(): void
}

/**
 * Has windows of ours take the keyboard, and give it back to where the person was before. Windows would only let the
 * taskbar blink for a window that somebody calls by voice. And it would give the keyboard back to whatever lies below:
 * under a window that is always on top that may be the taskbar, and then nobody gets the next key.
 */
export class KeyboardHandover {
  readonly #load: () => Promise<SystemWindows>
  #system: SystemWindows | null = null
  #isFollowing = false
  #timer: NodeJS.Timeout | undefined
  #isTold = false
  /** Where people were, the latest first. */
  #visited: readonly number[] = []

  constructor(load: () => Promise<SystemWindows>) {
    this.#load = load
  }

  /** Changes how the window takes the keyboard and lets go of it. */
  serve(window: BrowserWindow): void {
    this.#follow()
    const take = window.focus.bind(window)
    window.focus = () => {
      if (this.#system) {
        this.#look(this.#system)
        this.#system.claimFront()
      }
      take()
    }
    const giveToNext = window.blur.bind(window)
    window.blur = () => {
      if (!window.isFocused() || !this.#giveBack()) giveToNext()
    }
  }

  #follow(): void {
    if (this.#isFollowing) return
    this.#isFollowing = true
    const look = () => this.#system && this.#look(this.#system)
    subscribe('accessibilityAppChange', look)
    subscribe('accessibilityViewChange', look)
    subscribe('accessibilityFollows', ({ isFollowing }) => {
      this.#isTold = isFollowing
      this.#lookRegularly()
    })
    this.#load().then(
      (system) => {
        this.#system = system
        this.#lookRegularly()
      },
      (error: unknown) => logger.debug('Nobody tells which window is in front:', error),
    )
  }

  #lookRegularly(): void {
    clearInterval(this.#timer)
    const system = this.#system
    if (system && !this.#isTold) this.#timer = setInterval(() => this.#look(system), LOOK_INTERVAL_MS).unref()
  }

  #look(system: SystemWindows): number {
    const window = system.workingWindow()
    if (window && window !== this.#visited[0])
      this.#visited = [window, ...this.#visited.filter((other) => other !== window)].slice(0, LONGEST_MEMORY)
    return window
  }

  #giveBack(): boolean {
    const system = this.#system
    const own = system && this.#look(system)
    if (!own) return false
    // The next window may be ours, too, and must not give the keyboard back to this one.
    this.#visited = this.#visited.filter((window) => window !== own)
    return this.#visited.some((window) => system.returnToWindow(window))
  }
}
