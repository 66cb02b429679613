import { WORKFLOW_ATTENTION_ID } from '#renderer/navigation'
import { useWorkflowStore } from '#renderer/workflow/store'
import { WorkflowQuestionForm, WorkflowToolApprovalCard } from '#renderer/workflow/view'

/** What the run needs from the person. It stands before everything else, however long that is. */
export const RunAttention = () => {
  const approval = useWorkflowStore((state) => state.pendingToolApproval)
  const question = useWorkflowStore((state) => state.pendingQuestion)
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
