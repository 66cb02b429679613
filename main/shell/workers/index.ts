/**
 * Worker processes, and the times at which they cost nobody anything.
 *
 * For others:
 * - `OwnedWorker`: a worker process with one owner, which starts, restarts and ends it
 * - `IdleReleaseTimer`: memory back when nobody needs it
 * - `runAfterStartupSettles`: work that can wait for the start
 */

export { IdleReleaseTimer } from './idle-release-timer.ts'
export { OwnedWorker, type WorkerExit } from './owned-worker.ts'
export { runAfterStartupSettles } from './startup-settling.ts'
