import type { UtilityProcess } from 'electron'
import type { WorkerMessage, WorkerRequest } from '#main/keyboardWorker'
import type { Clock } from '#shared/lib'

const ATTEMPTS = 3
const TIMEOUT_MS = 10_000

/** True when the worker said that the keys are up. */
const releaseOnce = (fork: () => UtilityProcess, keys: readonly string[], clock: Clock): Promise<boolean> =>
  new Promise((resolve) => {
    const worker = fork()
    const post = (request: WorkerRequest) => worker.postMessage(request)
    let isReleased = false
    const stopTimer = clock.after(TIMEOUT_MS, () => worker.kill())
    worker.on('message', (message: WorkerMessage) => {
      if (message.type === 'ready') post({ type: 'release-keys', keys })
      if (message.type !== 'result') return
      isReleased = message.success
      post({ type: 'terminate' })
    })
    worker.on('exit', () => {
      stopTimer()
      resolve(isReleased)
    })
  })

/**
 * Releases keys that a dead worker left down, in a worker just for that: the next regular one comes only
 * after a pause, and until then the keys would go on.
 */
export const releaseKeysAtOnce = async (
  fork: () => UtilityProcess,
  keys: readonly string[],
  clock: Clock,
): Promise<boolean> => {
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) if (await releaseOnce(fork, keys, clock)) return true
  return false
}
