import type { WebContents } from 'electron'
import { reportProblem } from '#main/node'

/** A page that ends again and again is not started more often than this. */
export const REVIVE_PAUSE_MS = 10_000

/** Loads a page again whose process ended: many people have no way to reach a dead window. */
export const revivePage = (contents: WebContents): void => {
  // By a clock that nobody sets: turned back, the computer's own would leave the window dead for as long.
  let revivedAt = Number.NEGATIVE_INFINITY
  let timer: NodeJS.Timeout | undefined
  contents.on('render-process-gone', (_event, { reason, exitCode }) => {
    if (reason === 'clean-exit') return
    reportProblem({ message: "A window's page ended unexpectedly", extra: { reason, exitCode } })
    clearTimeout(timer)
    timer = setTimeout(
      () => {
        revivedAt = performance.now()
        if (!contents.isDestroyed()) contents.reload()
      },
      Math.max(0, revivedAt + REVIVE_PAUSE_MS - performance.now()),
    )
  })
  contents.on('destroyed', () => clearTimeout(timer))
}
