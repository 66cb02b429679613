import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { CopyButton } from '#renderer/design-system/actions'
import { DetailsSection } from '#renderer/design-system/dialogs'
import { TinyValue } from '#renderer/design-system/tiny'
import { BiDirectionalMessageRow, MessageContent, UnderBubble } from '#renderer/workflow/view'
import type { AiHistoryMessage, AiHistoryMetadata } from '#shared/ai-history'

/** As it was typed: with its line breaks, and with signs that would be Markdown elsewhere. */
const Bubble = styled(MessageContent)`
  white-space: pre-wrap;
`

interface MessageProps {
  message: AiHistoryMessage
  /** Names what the request was given beside its text. */
  task?: AiHistoryMetadata
}

/** People stand on the right, the assistant on the left. */
export const Message = ({ message: { role, content, reasoning }, task }: MessageProps) => {
  const { t } = useTranslation()
  const isUser = role === 'user'
  const { taskContext, taskType } = task ?? {}
  return (
    <BiDirectionalMessageRow as="article" $isFlexEnd={isUser}>
      {reasoning && (
        <DetailsSection icon="idea" title={t('common:aiHistory.trace.thought')}>
          <Bubble $role="assistant">{reasoning}</Bubble>
        </DetailsSection>
      )}
      <Bubble $role={isUser ? 'user' : 'assistant'}>{content}</Bubble>
      <UnderBubble>
        {typeof taskContext === 'string' && taskContext && (
          <TinyValue
            title={t(
              taskType === 'translate'
                ? 'common:aiHistory.task.language'
                : 'common:aiHistory.task.instructions',
            )}
            value={taskContext}
          />
        )}
        <CopyButton text={content} />
      </UnderBubble>
    </BiDirectionalMessageRow>
  )
}
