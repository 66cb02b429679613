/** Runs that other programs start: what they may ask for, how they follow them, and what they get. */
export type { AnswerFormat } from './answer-format.ts'
export { AutomateRuns, type AutomateRunsParts } from './automate-runs.ts'
export { validateResponseFormat } from './response-format.ts'
export { type AutomateRunRecord, failureOf } from './run-record.ts'
export { checkSampling } from './run-request.ts'
export { runRoutes } from './run-routes.ts'
export { toolRoutes } from './tool-catalogue.ts'
export { validateClientToolDefinitions, validateToolPolicy } from './tool-checks.ts'
