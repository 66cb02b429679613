import { useDesktopPanelStore } from '#renderer/panel/store'
import { restorePanelHistoryTurns, restoreStepsForDisplay } from '#renderer/workflow/run-data'
import { selectIsRunOpen, useWorkflowStore } from '#renderer/workflow/store'
import type { AiHistorySession } from '#shared/ai-history'

/** What a run asks stands in the thread, and nobody could answer it any more. */
const isThreadNeeded = () => selectIsRunOpen(useWorkflowStore.getState())

/** Puts the turn that is shown among the earlier ones, because the conversation goes on. */
export const archiveTurn = (): void => {
  const { steps, panelHistoryStepCount, currentUserInput, originalUserInput, currentAttachments } =
    useWorkflowStore.getState()
  const own = steps.slice(panelHistoryStepCount)
  const prompt = currentUserInput?.goal ?? originalUserInput ?? ''
  if (own.length === 0 && !prompt.trim()) return
  useWorkflowStore.getState().appendPanelHistoryTurn({
    prompt,
    steps: own,
    timestamp: Date.now(),
    ...(currentAttachments.length > 0 && { attachments: currentAttachments }),
    ...(currentUserInput?.context && { context: currentUserInput.context }),
  })
}

/** Shows a session of the history in the panel, as a run that is over and can be gone on with. */
export const hydratePanelFromHistorySession = (session: AiHistorySession): void => {
  const { setHydratedHistorySessionId, setLastSubmittedPanelMode } = useDesktopPanelStore.getState()
  setHydratedHistorySessionId(session.id)
  setLastSubmittedPanelMode({ mode: 'automate', prompt: '' })

  const { reset, appendPanelHistoryTurn, setSteps, setStatus, setActiveSession } = useWorkflowStore.getState()
  reset()
  for (const turn of restorePanelHistoryTurns(session)) appendPanelHistoryTurn(turn)
  setSteps(restoreStepsForDisplay(session))
  setStatus({ requestId: `workflow_restored_${session.id}`, status: 'completed', timestamp: Date.now() })
  setActiveSession(session.id, false)
}

/** Lets go of a past chat that was to be continued. */
export const dismissHistoryContinuation = (): void => {
  const { setContinueFromSession, hydratedHistorySessionId, setHydratedHistorySessionId } =
    useDesktopPanelStore.getState()
  setContinueFromSession(null)
  const { panelHistoryStepCount, steps, setSteps, clearPanelHistoryTurns, reset } =
    useWorkflowStore.getState()
  if (panelHistoryStepCount > 0) {
    setSteps(steps.slice(panelHistoryStepCount))
    clearPanelHistoryTurns()
  }
  if (!hydratedHistorySessionId) return
  setHydratedHistorySessionId(null)
  if (!isThreadNeeded()) reset()
}

/** Begins with an empty page, unless a run is at work. */
export const clearAutomateThread = (): void => {
  dismissHistoryContinuation()
  if (isThreadNeeded()) return
  useWorkflowStore.getState().reset()
  useDesktopPanelStore.getState().setLastSubmittedPanelMode({ mode: 'auto', prompt: '' })
}
