import { useWorkflowStore } from '#renderer/workflow/store'
import { WorkflowQuestionForm, WorkflowToolApprovalCard } from '#renderer/workflow/view'

/** What the run needs from the person. It stands before everything else, however long that is. */
export const RunAttention = () => {
  const approval = useWorkflowStore((state) => state.pendingToolApproval)
  const question = useWorkflowStore((state) => state.pendingQuestion)
  if (approval) return <WorkflowToolApprovalCard key={approval.requestId} approval={approval} />
  return question && <WorkflowQuestionForm key={question.requestId} question={question} />
}
