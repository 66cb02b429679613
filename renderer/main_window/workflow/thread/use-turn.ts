import { useMemo } from 'react'
import {
  selectIsRunBusy,
  selectIsRunOpen,
  selectIsRunWaiting,
  useWorkflowStore,
} from '#renderer/workflow/store'
import { splitStepsForDisplay } from '#renderer/workflow/view'

/** Whether a run is at work, or getting there. */
export const useIsRunBusy = (): boolean => useWorkflowStore(selectIsRunBusy)

/** Whether a run can't go on without the person. */
export const useIsRunWaiting = (): boolean => useWorkflowStore(selectIsRunWaiting)

/** Whether a run isn't over, be it at work or waiting. */
export const useIsRunOpen = (): boolean => useWorkflowStore(selectIsRunOpen)

/** Whether there is a conversation to look at and to go on with. */
export const useHasThread = (): boolean =>
  useWorkflowStore(
    (state) =>
      state.steps.length > 0 || state.panelHistoryTurns.length > 0 || state.currentUserInput !== null,
  )

/** What the assistant has done since it was asked the last time. */
export const useCurrentTurn = () => {
  const all = useWorkflowStore((state) => state.steps)
  const earlier = useWorkflowStore((state) => state.panelHistoryStepCount)
  const input = useWorkflowStore((state) => state.currentUserInput)
  return useMemo(() => {
    const since = input?.timestamp ?? 0
    const steps = all.slice(earlier).filter(({ restored, timestamp }) => !restored && timestamp >= since)
    return { input, steps, ...splitStepsForDisplay(steps) }
  }, [all, earlier, input])
}
