import type { WebContents } from 'electron'
import { reportProblem } from '#main/node'
import { type Clock, systemClock } from '#shared/lib'

const LOOK_EACH_MS = 20_000
/** The computer may have slept during one of them, and a busy one takes its time. */
const MOST_LOOKS = 3

/**
 * Ends a page that hangs, so that it is loaded again. The framework notices one only by the keys and clicks that it
 * leaves unanswered, and somebody who speaks gives it none.
 */
export const endHungPage = (contents: WebContents, clock: Clock = systemClock): void => {
  /** How often it was looked for the answer to the same question; null while none is open. */
  let looks: number | null = null
  let questions = 0
  let stopTimer = () => {}

  const ask = () => {
    const question = ++questions
    const answer = () => {
      if (question === questions) looks = null
    }
    looks = 0
    contents.executeJavaScript('0').then(answer, answer)
  }
  /** Nobody answers any more what a page was asked that is gone. */
  const forget = () => {
    questions++
    looks = null
  }
  const look = () => {
    stopTimer = clock.after(LOOK_EACH_MS, look)
    if (contents.isLoadingMainFrame()) forget()
    else if (looks === null) ask()
    else if (++looks === MOST_LOOKS) {
      forget()
      reportProblem({ message: 'A window’s page hangs and is loaded again' })
      contents.forcefullyCrashRenderer()
    }
  }
  stopTimer = clock.after(LOOK_EACH_MS, look)
  contents.on('render-process-gone', forget)
  contents.on('did-navigate', forget)
  contents.on('destroyed', () => stopTimer())
}
