import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Note } from '#renderer/design-system/notices'
import { ActiveSkillsAndTools, ContextUsageStopRow } from '#renderer/workflow/run-controls'
import { useWorkflowStore } from '#renderer/workflow/store'
import {
  PromptBubble,
  WorkflowFailureView,
  WorkflowStepsSummary,
  WorkflowTurnAnswer,
} from '#renderer/workflow/view'
import { GoOnHereButton } from './go-on-here-button.tsx'
import { RetryWorkflowButton } from './retry-workflow-button.tsx'
import { UnstoredNote } from './unstored-note.tsx'
import { useCurrentTurn, useIsRunBusy, useIsRunWaiting } from './use-turn.ts'

/** There before the answer is: screen readers tell what comes into it. */
const Answer = styled.div`
  display: contents;
`

/** What was there before somebody came back to it is no news, and would be read out each time. */
const useIsNews = (timestamp: number | null): boolean => {
  const [first] = useState(timestamp)
  return timestamp === null || timestamp !== first
}

/** With a question above them fewer steps fit on the screen. */
const ROWS = 11
const ROWS_WHILE_WAITING = 7

interface CurrentTurnProps {
  /** Attributes around the buttons that people may want to press from their program. */
  readonly offerMark?: Readonly<Record<`data-${string}`, string>>
}

/** The last request, and what becomes of it. */
export const CurrentTurn = ({ offerMark }: CurrentTurnProps) => {
  const { t } = useTranslation()
  const { input, steps, nodes } = useCurrentTurn()
  const status = useWorkflowStore((state) => state.status)
  const attachments = useWorkflowStore((state) => state.currentAttachments)
  const usage = useWorkflowStore((state) => state.contextUsage)
  const skills = useWorkflowStore((state) => state.activeSkills)
  const tools = useWorkflowStore((state) => state.activeTools)
  const isBusy = useIsRunBusy()
  const isWaiting = useIsRunWaiting()
  const isOpen = isBusy || isWaiting
  const isNews = useIsNews(isOpen ? null : status.timestamp)
  if (!input && steps.length === 0 && !isOpen) return null

  const isStopped = !isOpen && (status.status === 'terminated' || status.status === 'canceled')
  const isAnswered = !isOpen && !isStopped
  const prompt = input?.goal.trim() ?? ''
  const retry = (
    <div {...offerMark}>
      <RetryWorkflowButton />
    </div>
  )
  return (
    <>
      {prompt && <PromptBubble prompt={prompt} attachments={attachments} context={input?.context} />}
      <ActiveSkillsAndTools skills={skills} tools={tools} />
      {isOpen && (
        <>
          <WorkflowStepsSummary
            nodes={nodes}
            live={{ status, startedAt: input?.timestamp, isRunning: true }}
            rows={isWaiting ? ROWS_WHILE_WAITING : ROWS}
          />
          <GoOnHereButton {...offerMark} />
          <ContextUsageStopRow usage={usage} />
        </>
      )}
      {isStopped && (
        <>
          <WorkflowStepsSummary nodes={nodes} live={{ status, isRunning: false }} />
          <div>
            <RetryWorkflowButton />
          </div>
        </>
      )}
      {isAnswered && <WorkflowStepsSummary nodes={nodes} />}
      <Answer role={isNews ? 'status' : undefined}>
        {isAnswered && (
          <WorkflowTurnAnswer
            steps={steps}
            // Its step has only the beginning of a long answer.
            reply={status.status === 'completed' ? status.message : undefined}
            defaultExpanded
          />
        )}
      </Answer>
      {!isOpen && <UnstoredNote />}
      {isAnswered && status.hasLeftOut && (
        <Note end={retry}>{t('common:smartTasks.aiWorkflows.status.partlyDone')}</Note>
      )}
      {isAnswered && status.status === 'failed' && <WorkflowFailureView data={status} retry={retry} />}
    </>
  )
}
