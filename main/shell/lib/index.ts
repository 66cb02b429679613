export { IsDebugMode } from './debug-mode.ts'
export { JsonFile } from './json-file.ts'
export { createLogger, type Logger } from './logger.ts'
export {
  OwnedWorker,
  type WorkerExit,
} from './owned-worker.ts'
export { reportProblem, sendProblemsTo } from './report-problem.ts'
export { runTool, type ToolRunner } from './run-tool.ts'
export { ANONYMOUS_BUCKET, userBucket } from './user-bucket.ts'
export { writeFileAtomic } from './write-file-atomic.ts'
