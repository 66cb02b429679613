import { useDesktopPanelStore } from '#renderer/panel/store'
import { useWorkflowStore } from '#renderer/workflow/store'

/**
 * Whether the button of the panel's field ends the run now. A second "Stop" beside it would make people choose who
 * press it by its name.
 */
export const useFieldStopsRun = (): boolean => {
  const isOffered = useDesktopPanelStore(({ panelMode }) => panelMode === 'automate' || panelMode === 'auto')
  const hasBegun = useWorkflowStore(
    ({ isWorkflowRunning, isLoadingWorkflowModels, status }) =>
      isWorkflowRunning || isLoadingWorkflowModels || status.status === 'waitingForUser',
  )
  return isOffered && hasBegun
}
