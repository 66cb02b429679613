import { useEffect } from 'react'
import { WORKFLOW_ATTENTION_ID } from '#renderer/navigation'
import { useWorkflowStore } from '#renderer/workflow/store'
import { WorkflowQuestionForm, WorkflowToolApprovalCard } from '#renderer/workflow/view'

/** Null while nothing waits for the person, or while it isn't shown. */
export const findAttentionCard = (): HTMLElement | null =>
  document.querySelector<HTMLElement>(`#${WORKFLOW_ATTENTION_ID} [role="group"]`)

/** Finds in the card of a question where its first field is answered. */
const FIRST_ANSWER = ':scope [role="group"] :is(input, textarea, button)'

/**
 * Whether the keyboard waits for somebody to use it: it is nowhere, or in a text field in which nobody is writing. A
 * sent text stays in its field.
 */
const isKeyboardFree = (): boolean => {
  const { activeElement } = document
  if (activeElement === document.body) return true
  if (!(activeElement instanceof HTMLTextAreaElement || activeElement instanceof HTMLInputElement))
    return false
  const written = activeElement.value.trim()
  return written === '' || written === useWorkflowStore.getState().currentUserInput?.goal.trim()
}

/** What the run needs from the person. It stands before everything else, however long that is. */
export const RunAttention = () => {
  const approval = useWorkflowStore((state) => state.pendingToolApproval)
  const question = useWorkflowStore((state) => state.pendingQuestion)
  const id = (approval ?? question)?.requestId
  const isQuestion = !approval && question !== null
  // Whoever has sent a goal or answered the card before goes on right here. An answer can be begun at once, while
  // what consent is asked for has to be heard first.
  useEffect(() => {
    if (!id || !isKeyboardFree()) return
    const card = findAttentionCard()
    const first = isQuestion ? card?.querySelector<HTMLElement>(FIRST_ANSWER) : null
    if (first) return first.focus()
    card?.focus({ preventScroll: true })
    // Nobody should have to look for the buttons.
    card?.scrollIntoView({ block: 'nearest' })
  }, [id, isQuestion])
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
