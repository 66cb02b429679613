import type { WorkflowState } from './workflow-store.ts'

type RunState = Pick<
  WorkflowState,
  | 'status'
  | 'isWorkflowRunning'
  | 'isWorkflowStarting'
  | 'isLoadingWorkflowModels'
  | 'pendingQuestion'
  | 'pendingToolApproval'
>

/**
 * How far the newest run is: asked for, getting its model, at work, or waiting for the person. A run that is over is
 * none.
 */
type RunPhase = 'none' | 'starting' | 'loading' | 'working' | 'waiting'

/** Answers for every part of a window whether the assistant is at work. */
const selectRunPhase = (state: RunState): RunPhase => {
  const { status, pendingQuestion, pendingToolApproval } = state
  if (status.status === 'waitingForUser' || pendingQuestion || pendingToolApproval) return 'waiting'
  if (state.isWorkflowRunning) return 'working'
  if (state.isLoadingWorkflowModels) return 'loading'
  return state.isWorkflowStarting ? 'starting' : 'none'
}

/** Whether a run isn't over, whoever has to do something for it now. */
export const selectIsRunOpen = (state: RunState): boolean => selectRunPhase(state) !== 'none'

/** Whether a run can't go on without the person. */
export const selectIsRunWaiting = (state: RunState): boolean => selectRunPhase(state) === 'waiting'

/** Whether a run is at work, or getting there. */
export const selectIsRunBusy = (state: RunState): boolean =>
  selectIsRunOpen(state) && !selectIsRunWaiting(state)

/** Whether a run was taken up: it can be stopped then, also while it waits for the person. */
export const selectHasRunBegun = (state: RunState): boolean =>
  selectIsRunOpen(state) && selectRunPhase(state) !== 'starting'

/** Whether anybody's run is open, also one of another program, of which nothing is shown. */
export const selectIsAssistantBusy = (state: RunState & Pick<WorkflowState, 'isOccupied'>): boolean =>
  selectIsRunOpen(state) || state.isOccupied

/**
 * Whether another request is refused now. Whoever asked first may wait minutes for a model, and must not be forgotten
 * for it. Only a request that nobody has taken up yet gives way.
 */
export const selectIsAssistantTaken = (state: RunState & Pick<WorkflowState, 'isOccupied'>): boolean =>
  state.isOccupied || selectHasRunBegun(state)

/** The session of the history to which the open run belongs. */
export const selectLiveSessionId = ({
  isSessionRunning,
  activeSessionId,
}: Pick<WorkflowState, 'isSessionRunning' | 'activeSessionId'>): string | null =>
  isSessionRunning ? activeSessionId : null
