import { useEffect } from 'react'
import { VisuallyHidden } from '#renderer/design-system/type'
import { sendFromRenderer } from '#renderer/messaging'
import { WORKFLOW_CONTINUATION_INPUT_ID } from '#renderer/navigation'
import { useWorkflowStore } from '#renderer/workflow/store'
import { isOneOfStatuses, WORKFLOW_TERMINAL_STATUSES } from '#shared/workflow'
import { useNews } from './use-news.ts'

/** Puts the focus below the outcome: who answered a card has the keyboard nowhere since that went. */
const useFocusBelowOutcome = () => {
  const isOver = useWorkflowStore(({ status }) => isOneOfStatuses(WORKFLOW_TERMINAL_STATUSES, status.status))
  useEffect(() => {
    if (isOver && document.activeElement === document.body)
      document.getElementById(WORKFLOW_CONTINUATION_INPUT_ID)?.focus({ preventScroll: true })
  }, [isOver])
}

/**
 * Tells people who don't see the panel that what they asked for is done; what it asks, brings and fails at speaks for
 * itself there. Screen readers leave out what changes in a window without the keyboard, so the system tells all of it.
 */
export const RunOutcome = () => {
  const { title = '', text = '' } = useNews() ?? {}
  const isDone = useWorkflowStore(
    ({ status, currentUserInput }) => status.status === 'completed' && currentUserInput !== null,
  )
  useEffect(() => {
    if (title) sendFromRenderer('shell-notify', { title, text })
    else sendFromRenderer('shell-notify', null)
  }, [title, text])
  useFocusBelowOutcome()
  return <VisuallyHidden role="status">{isDone && title}</VisuallyHidden>
}
