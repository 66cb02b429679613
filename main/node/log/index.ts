/** What is noted of how the application does: for developers, for the crash reporter, and for measurements. */
export { IsDebugMode } from './debug-mode.ts'
export { keepLogIn, logEnvironment } from './log-file.ts'
export { createLogger, type Logger } from './logger.ts'
export { METRICS_FILE, METRICS_FOLDER, newRunId, openMetricsRecorder } from './metrics-recorder.ts'
export { reportProblem, sendProblemsTo } from './report-problem.ts'
