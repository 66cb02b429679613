import { useEffect } from 'react'
import { WORKFLOW_ATTENTION_ID } from '#renderer/navigation'
import { useWorkflowStore } from '#renderer/workflow/store'
import { WorkflowQuestionForm, WorkflowToolApprovalCard } from '#renderer/workflow/view'

/** Null while nothing waits for the person, or while it isn't shown. */
export const findAttentionCard = (): HTMLElement | null =>
  document.querySelector<HTMLElement>(`#${WORKFLOW_ATTENTION_ID} [role="group"]`)

/** What the run needs from the person. It stands before everything else, however long that is. */
export const RunAttention = () => {
  const approval = useWorkflowStore((state) => state.pendingToolApproval)
  const question = useWorkflowStore((state) => state.pendingQuestion)
  const id = (approval ?? question)?.requestId
  // Whoever answered the card before has the keyboard nowhere since it went, and hears of this one.
  useEffect(() => {
    if (id && document.activeElement === document.body) findAttentionCard()?.focus({ preventScroll: true })
  }, [id])
  if (!approval && !question) return null
  return (
    <div id={WORKFLOW_ATTENTION_ID}>
      {approval ? (
        <WorkflowToolApprovalCard key={approval.requestId} approval={approval} />
      ) : (
        question && <WorkflowQuestionForm key={question.requestId} question={question} />
      )}
    </div>
  )
}
