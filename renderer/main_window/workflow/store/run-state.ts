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

/** Whether a run is at work, or getting there. */
export const selectIsRunBusy = (state: RunState): boolean =>
  state.isWorkflowRunning || state.isWorkflowStarting || state.isLoadingWorkflowModels

/** Whether a run was taken up: it can be stopped then, also while it waits for the person. */
export const selectHasRunBegun = ({
  isWorkflowRunning,
  isLoadingWorkflowModels,
  status,
}: RunState): boolean => isWorkflowRunning || isLoadingWorkflowModels || status.status === 'waitingForUser'

/** Whether a run can't go on without the person. */
export const selectIsRunWaiting = ({ status, pendingQuestion, pendingToolApproval }: RunState): boolean =>
  status.status === 'waitingForUser' || pendingQuestion !== null || pendingToolApproval !== null

/** Whether a run isn't over, whoever has to do something for it now. */
export const selectIsRunOpen = (state: RunState): boolean =>
  selectIsRunBusy(state) || selectIsRunWaiting(state)
