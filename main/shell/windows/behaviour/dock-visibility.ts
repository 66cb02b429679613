import type { Dock } from 'electron'
import { createLogger } from '#main/node'

export const DOCK_FLIP_INTERVAL_MS = 1100
const logger = createLogger('[DockVisibility]')

/**
 * Some windows can be set up only while the application's icon is out of the macOS dock, and the system
 * loses the icon when it is hidden and shown again too quickly. This keeps the flips apart and lets the
 * steps that arrive meanwhile share one hidden period. Without a dock every step runs at once.
 */
export class DockVisibility {
  private pending: (() => void)[] = []
  private hidden = false
  private lastFlipAt = Number.NEGATIVE_INFINITY
  private timer: NodeJS.Timeout | null = null
  private readonly dock: Pick<Dock, 'hide' | 'show' | 'isVisible'> | undefined
  private readonly now: () => number

  /** The clock must not jump when the computer's time is set, or the icon would stay hidden for as long. */
  constructor(
    dock: Pick<Dock, 'hide' | 'show' | 'isVisible'> | undefined,
    now: () => number = () => performance.now(),
  ) {
    this.dock = dock
    this.now = now
  }

  runWhileHidden(step: () => void): void {
    if (!this.dock || this.hidden) {
      this.run(step)
      return
    }
    this.pending.push(step)
    this.schedule()
  }

  ensureVisible(): void {
    if (!this.dock || this.hidden || this.pending.length > 0 || this.dock.isVisible()) return
    if (this.now() - this.lastFlipAt < DOCK_FLIP_INTERVAL_MS) return
    // The next flip of a hidden icon shows it.
    this.hidden = true
    this.schedule()
  }

  private schedule(): void {
    if (this.timer) return
    this.timer = setTimeout(
      () => this.flip(),
      Math.max(0, this.lastFlipAt + DOCK_FLIP_INTERVAL_MS - this.now()),
    )
  }

  private flip(): void {
    this.timer = null
    if (!this.dock) return
    if (this.hidden) {
      this.hidden = false
      this.lastFlipAt = this.now()
      this.dock.show().catch((error: unknown) => logger.error('dock.show failed', error))
    } else if (this.pending.length > 0) {
      this.hidden = true
      this.lastFlipAt = this.now()
      this.dock.hide()
      for (const step of this.pending.splice(0)) this.run(step)
    }
    if (this.hidden || this.pending.length > 0) this.schedule()
  }

  private run(step: () => void): void {
    try {
      step()
    } catch (error) {
      logger.error('configuring a window failed', error)
    }
  }
}
