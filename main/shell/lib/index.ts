export { isDebugMode } from './debug-mode.ts'
export { createLogger } from './logger.ts'
export { reportProblem, sendProblemsTo } from './report-problem.ts'
