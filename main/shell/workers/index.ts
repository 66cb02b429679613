export { OwnedWorker, type WorkerExit } from './owned-worker.ts'
