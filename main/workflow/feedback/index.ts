/** What people think of runs, on its way to those who make the assistant better. */
export { RunFeedback } from './run-feedback.ts'
