import { readFileSync } from 'node:fs'
import type { XEvent } from 'x11'
import type { Screen } from './screen.ts'

/** Only one that hangs takes so long. On a busy machine others may take seconds, and their keys have to wait. */
const LIMIT_MS = 10_000
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** How often it has gone to sleep so far; null while it works. */
const sleepsOf = (processId: number): string | null => {
  try {
    const status = readFileSync(`/proc/${processId}/status`, 'latin1')
    if (!/^State:\s+S/m.test(status)) return null
    return /^voluntary_ctxt_switches:\s+(\d+)/m.exec(status)?.[1] ?? ''
  } catch {
    return ''
  }
}

/**
 * Waits until the program in front has taken in every key so far. Programs look up what a key means when they
 * get to it, so until then the key has to keep its meaning.
 */
export const programHasTakenKeys = async (screen: Screen): Promise<void> => {
  const { atoms, x, root } = screen
  await screen.done()
  const [window = 0] = await screen.numbers(root, '_NET_ACTIVE_WINDOW')
  if (!window) return
  const end = Date.now() + LIMIT_MS
  const protocols: readonly number[] = await screen.numbers(window, 'WM_PROTOCOLS').catch(() => [])
  if (protocols.includes(atoms._NET_WM_PING)) {
    const isAnswer = (event: XEvent) =>
      event.name === 'ClientMessage' && event.wid === root && event.data[0] === atoms._NET_WM_PING
    await new Promise<void>((resolve) => {
      const finish = () => {
        stop()
        clearTimeout(timer)
        resolve()
      }
      const timer = setTimeout(finish, LIMIT_MS)
      const stop = screen.listen((event) => {
        if (isAnswer(event)) finish()
      })
      x.SendClientMessage(window, window, atoms.WM_PROTOCOLS, 32, [atoms._NET_WM_PING, 0, window], 0)
      screen.done().catch(finish)
    })
    return
  }
  const [processId = 0] = await screen.numbers(window, '_NET_WM_PID').catch(() => [])
  // It also sleeps each time it asks the server for something, but no such sleep lasts through several answers to us.
  let before: string | null = null
  for (let seen = 0; seen < 5 && Date.now() < end; ) {
    await pause(3)
    await screen.done()
    const sleeps = sleepsOf(processId)
    seen = sleeps !== null && sleeps === before ? seen + 1 : 0
    before = sleeps
  }
}
