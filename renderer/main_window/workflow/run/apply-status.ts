import { useShownRequestStore } from '#renderer/context'
import { useWorkflowStore } from '#renderer/workflow/store'
import {
  isOneOfStatuses,
  WORKFLOW_PROCESS_REQUEST_ID,
  WORKFLOW_RUNNING_STATUSES,
  WORKFLOW_STEP_END_STATUSES,
  WORKFLOW_TERMINAL_STATUSES,
  type WorkflowStatusUpdate,
} from '#shared/workflow'
import { leaveTurn } from './thread.ts'

/** Ids that windows give to what they ask of the worker beside runs. */
export const WARM_UP_ID = 'workflow_warm_'
const workerIds = [WORKFLOW_PROCESS_REQUEST_ID, WARM_UP_ID, 'clear-cache-']

const isAboutWorker = ({ requestId }: WorkflowStatusUpdate) =>
  workerIds.some((beginning) => requestId.startsWith(beginning))

/** Every update tells something of the worker, also one that nobody is shown. */
const followWorker = ({ status, errorCode, terminationReason }: WorkflowStatusUpdate) => {
  const { setIsInitialized, setIsWorkflowWarmed } = useWorkflowStore.getState()
  if (status === 'idle') setIsInitialized(true)
  const isLost = errorCode === 'EXECUTION_FAILED' || errorCode === 'SERVER_LOST'
  if (status === 'terminated' || isLost) setIsInitialized(false)
  // It has to be made ready again before the next run.
  if (terminationReason === 'idle' || terminationReason === 'sleep') setIsWorkflowWarmed(false)
}

/** After a stop the panel goes back to what it shows otherwise. */
const leaveAutomate = () =>
  useShownRequestStore.getState().setLastSubmittedPanelMode({ mode: 'control', prompt: '' })

/** Shows a step that wasn't done as thinking: the assistant thinks about what to do instead. */
const asShown = (update: WorkflowStatusUpdate): WorkflowStatusUpdate =>
  update.status === 'executing-complete' && update.isFailed
    ? { requestId: update.requestId, status: 'thinking', timestamp: update.timestamp }
    : update

/**
 * Takes up how a run goes. What is told of a worker that gets ready or goes never takes the place of a run that
 * people look at.
 */
export const applyWorkflowStatus = (update: WorkflowStatusUpdate): void => {
  followWorker(update)
  const { status: shown, isWorkflowStarting, addExecutingMessage } = useWorkflowStore.getState()
  const isShown = shown.requestId === update.requestId
  if (isAboutWorker(update)) return
  // The run that was asked for last is the one that counts, and what comes after its end is late.
  if (isWorkflowStarting && !isShown) return
  if (isShown && isOneOfStatuses(WORKFLOW_TERMINAL_STATUSES, shown.status)) return

  const { status } = update
  if (!isShown && status === 'initializing') leaveTurn()
  const isRunning = isOneOfStatuses(WORKFLOW_RUNNING_STATUSES, status)
  useWorkflowStore.setState({
    status: asShown(update),
    isWorkflowRunning: isRunning,
    isLoadingWorkflowModels: status === 'initializing',
    isWorkflowStarting: isWorkflowStarting && status === 'initializing',
  })
  if (isOneOfStatuses(WORKFLOW_STEP_END_STATUSES, status)) addExecutingMessage(update)
  if (status === 'terminated' && update.stoppedByUser && !isWorkflowStarting) leaveAutomate()
}
