import type { WorkerStatus } from '#main/accessibilityWorker'
import { createLogger, reportProblem } from '#main/node'
import type { WorkerExit } from '#main/shell/workers'

const logger = createLogger('[AccessibilityChannel]:')

/** What an element of the person's screen is like follows this, and belongs into no report. */
const ELEMENT_DETAILS = ' Element details: '

/** Reports a trouble that the worker tells of itself. */
export const reportWorkerError = ({ errorCode = 'Worker', message = '', stack }: WorkerStatus): void => {
  const [plain = ''] = message.split(ELEMENT_DETAILS)
  const error = new Error(plain || 'Unknown accessibility error')
  error.name = errorCode === 'Permission' ? 'AccessibilityPermissionDenied' : 'AccessibilityServiceError'
  if (stack) error.stack = stack
  reportProblem({
    level: errorCode === 'Permission' ? 'warning' : 'error',
    message: `The accessibility worker reports "${errorCode}"`,
    error,
    extra: { errorCode },
  })
}

/** Reports a worker that had to be forced to end. With it goes what it was doing. */
export const reportForcedExit = (extra: {
  readonly inFlightRequests: number
  readonly statusAtTimeout: string
}): void =>
  reportProblem({
    level: 'warning',
    message: '[AccessibilityService]: Termination timed out, force killing process',
    extra,
  })

/** Reports a worker that ended by itself, and whether another one comes. */
export const reportCrash = (message: string, { code, restart }: WorkerExit): void => {
  reportProblem({
    message: `[AccessibilityChannel] ${message}`,
    extra: { code: 'Termination', exitCode: code ?? null },
  })
  if (restart !== undefined) logger.info(`Starting the worker again (attempt ${restart} of 10)`)
  else
    reportProblem({
      id: 'accessibility-channel-max-restart-attempts',
      message: '[AccessibilityChannel] Max restart attempts reached',
    })
}
