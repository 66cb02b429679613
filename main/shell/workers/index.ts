export { IdleReleaseTimer } from './idle-release-timer.ts'
export { OwnedWorker, type WorkerExit } from './owned-worker.ts'
export { runAfterStartupSettles } from './startup-settling.ts'
