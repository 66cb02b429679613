export { isDebugMode } from './debug-mode.ts'
export { createLogger, type Logger } from './logger.ts'
