import { ContextUsageStopRow } from '#renderer/workflow/run-controls'
import { useWorkflowStore } from '#renderer/workflow/store'
import {
  PromptBubble,
  WorkflowFailureView,
  WorkflowStepsSummary,
  WorkflowTurnContent,
} from '#renderer/workflow/view'
import { RetryWorkflowButton } from './retry-workflow-button.tsx'
import { useCurrentTurn, useIsRunBusy, useIsRunWaiting } from './use-turn.ts'

/** With a question above them fewer steps fit on the screen. */
const ROWS = 11
const ROWS_WHILE_WAITING = 7

/** What was asked for last, and what becomes of it. */
export const CurrentTurn = () => {
  const { input, steps, nodes } = useCurrentTurn()
  const status = useWorkflowStore((state) => state.status)
  const attachments = useWorkflowStore((state) => state.currentAttachments)
  const usage = useWorkflowStore((state) => state.contextUsage)
  const isBusy = useIsRunBusy()
  const isWaiting = useIsRunWaiting()
  const isOpen = isBusy || isWaiting
  if (!input && steps.length === 0 && !isOpen) return null

  const prompt = input?.goal ?? ''
  const bubble = prompt && <PromptBubble prompt={prompt} attachments={attachments} context={input?.context} />
  if (isOpen)
    return (
      <>
        {bubble}
        <WorkflowStepsSummary
          nodes={nodes}
          live={{ status, startedAt: input?.timestamp, isRunning: true }}
          rows={isWaiting ? ROWS_WHILE_WAITING : ROWS}
        />
        <ContextUsageStopRow usage={usage} />
      </>
    )
  if (status.status === 'terminated' || status.status === 'canceled')
    return (
      <>
        {bubble}
        <WorkflowStepsSummary nodes={nodes} live={{ status, isRunning: false }} />
        <div>
          <RetryWorkflowButton />
        </div>
      </>
    )
  return (
    <>
      <WorkflowTurnContent
        prompt={prompt}
        steps={steps}
        // Its step has only the beginning of a long answer.
        reply={status.status === 'completed' ? status.message : undefined}
        attachments={attachments}
        context={input?.context}
        defaultExpanded
      />
      {status.status === 'failed' && <WorkflowFailureView data={status} retry={<RetryWorkflowButton />} />}
    </>
  )
}
