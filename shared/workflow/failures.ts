interface WorkflowFailureState {
  /** The text that says it, and what helps. */
  readonly messageKey: string
  /** Another try may work. */
  readonly shouldRetry: boolean
}

const failure = (name: string, shouldRetry = true): WorkflowFailureState => ({
  messageKey: `common:smartTasks.aiWorkflows.${name}`,
  shouldRetry,
})

const unexpected = failure('status.failure.unexpected')

/** Failures with their texts, the best known first: a reason says more than a code. */
const failures: Readonly<Record<string, WorkflowFailureState>> = {
  GPU_DRIVER_CRASH: failure('status.failure.gpuDriverCrash'),
  INSUFFICIENT_MEMORY: failure('unavailable.insufficientRamDescription', false),
  MODEL_LOAD_FAILED: failure('status.failure.modelLoad'),
  PLANNING_TIMEOUT: failure('status.failure.timeout'),
  TOOL_TIMEOUT: failure('status.failure.timeout'),
  EXECUTION_TIMEOUT: failure('status.failure.timeout'),
  CONTEXT_LIMIT_EXCEEDED: failure('status.failure.contextLimit'),
  UNSUPPORTED_DEVICE: failure('status.failure.unsupportedDevice', false),
  UNSUPPORTED_OS_VERSION: failure('status.unsupportedOSVersion', false),
  SERVER_LOST: failure('status.failure.serverLost'),
  CANCELED: failure('status.canceled'),
}

/** Words a failure for people, in place of what the assistant's parts say of it. */
export const getWorkflowFailureState = ({
  errorCode = '',
  errorReason = '',
}: {
  readonly errorCode?: string
  readonly errorReason?: string
}): WorkflowFailureState =>
  [errorReason, errorCode].flatMap((name) => (Object.hasOwn(failures, name) ? failures[name] : [])).at(0) ??
  unexpected
