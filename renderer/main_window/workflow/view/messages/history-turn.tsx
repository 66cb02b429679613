import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDisclosure } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { MixinTruncate } from '#renderer/design-system/type'
import type { Attachment } from '#shared/files'
import type { WorkflowDisplayContext } from '#shared/workflow'
import { getWorkflowResultData, hasWorkflowResultData, type ShownStep } from '../../run-data/index.ts'
import { WorkflowResultBlock } from '../results/result-block.tsx'
import { InterruptedRunNotice } from '../status/notices.tsx'
import { splitStepsForDisplay } from '../steps/nodes.ts'
import { WorkflowStepsSummary } from '../steps/steps-summary.tsx'
import { BiDirectionalMessageRow, MessageContent } from './bubbles.ts'
import { WorkflowMessageBlock } from './message-block.tsx'
import { PromptBubble } from './prompt-bubble.tsx'

/** A thin line along the edge says that it is over. */
const Turn = styled.section`
  display: flex;
  flex-direction: column;
  min-width: 0;
  border-inline-start: 2px solid ${({ theme }) => theme.color.border};
`

/** Its words are hidden while the bubble below shows them. */
const Heading = styled.button<{ $isRepeated: boolean }>`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-height: 2.5rem;
  padding: 0.25rem 0.5rem 0.25rem 0.75rem;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.875rem;
  text-align: start;
  cursor: pointer;

  & > :first-child {
    flex: 1;
    ${MixinTruncate}
    ${({ $isRepeated }) => $isRepeated && 'visibility: hidden;'}
  }

  &:hover {
    color: ${({ theme }) => theme.color.text};
  }

  &&:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: -2px;
  }
`

const Body = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  min-width: 0;
  padding: 0 0 0.5rem 0.75rem;
`

interface TurnContentProps {
  prompt: string
  steps: readonly ShownStep[]
  /** In the place of what the steps say. */
  reply?: string
  isInterrupted?: boolean
  attachments?: readonly Attachment[]
  context?: WorkflowDisplayContext
  /** Beside the button that copies the answer. */
  postCopyRow?: ReactNode
  defaultExpanded?: boolean
}

type TurnAnswerProps = Pick<
  TurnContentProps,
  'steps' | 'reply' | 'isInterrupted' | 'postCopyRow' | 'defaultExpanded'
>

/** The answer, with what was made. */
export const WorkflowTurnAnswer = ({
  steps,
  reply,
  isInterrupted = false,
  postCopyRow,
  defaultExpanded = false,
}: TurnAnswerProps) => {
  const { replyText } = splitStepsForDisplay(steps)
  const answer = reply || replyText
  const brought = getWorkflowResultData(steps)
  const { producedOutput } = brought
  // What is attached to the answer stands there already.
  const isShown = producedOutput !== undefined && answer?.includes(producedOutput.trim())
  const result = isShown ? { ...brought, producedOutput: undefined } : brought
  const results = hasWorkflowResultData(result) && (
    <WorkflowResultBlock
      result={result}
      hasAssistantReply={Boolean(answer)}
      defaultExpanded={defaultExpanded}
    />
  )
  if (answer)
    return (
      <WorkflowMessageBlock
        content={answer}
        footer={results}
        copyAppendix={result.producedOutput}
        postCopyRow={postCopyRow}
      />
    )
  if (!results && !isInterrupted) return null
  return (
    <BiDirectionalMessageRow $isFlexEnd={false}>
      <MessageContent $role="assistant">
        {isInterrupted && <InterruptedRunNotice />}
        {results}
      </MessageContent>
    </BiDirectionalMessageRow>
  )
}

/** A question with all that came of it, once that is over. */
export const WorkflowTurnContent = ({ prompt, attachments, context, ...turn }: TurnContentProps) => (
  <>
    {prompt.trim() && <PromptBubble prompt={prompt} attachments={attachments} context={context} />}
    <WorkflowStepsSummary nodes={splitStepsForDisplay(turn.steps).nodes} />
    <WorkflowTurnAnswer {...turn} />
  </>
)

/** An earlier turn of a conversation: one line, until somebody opens it. */
export const WorkflowHistoryTurn = (props: TurnContentProps) => {
  const { t } = useTranslation()
  const { prompt, steps, defaultExpanded = false } = props
  const { isOpen, id, toggle } = useDisclosure(defaultExpanded)
  const heading =
    prompt.trim() || t('common:smartTasks.aiWorkflows.history.stepsOnly', { count: steps.length })
  return (
    <Turn>
      <Heading
        type="button"
        $isRepeated={isOpen && prompt.trim() !== ''}
        aria-label={`${t(isOpen ? 'common:collapse' : 'common:expand')}: ${heading}`}
        {...toggle}
      >
        <span>{heading}</span>
        <Icon name={isOpen ? 'hide' : 'eye'} />
      </Heading>
      {isOpen && (
        <Body id={id}>
          <WorkflowTurnContent {...props} />
        </Body>
      )}
    </Turn>
  )
}
