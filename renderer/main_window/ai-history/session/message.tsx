import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { CopyButton } from '#renderer/design-system/actions'
import { DetailsSection } from '#renderer/design-system/dialogs'
import { TinyValue } from '#renderer/design-system/tiny'
import type { AiHistoryMessage, AiHistoryMetadata } from '#shared/ai-history'
import { borderRadius } from '#shared/theme'

const Row = styled.article<{ $isUser: boolean }>`
  display: flex;
  flex-direction: column;
  align-items: ${({ $isUser }) => ($isUser ? 'flex-end' : 'flex-start')};
  align-self: ${({ $isUser }) => ($isUser ? 'flex-end' : 'flex-start')};
  gap: 0.25rem;
  max-width: 90%;
`

/** As it was typed: with its line breaks, and with signs that would be Markdown elsewhere. */
const Bubble = styled.div<{ $isUser: boolean }>`
  padding: 0.625rem 0.875rem;
  border: 1px solid ${({ theme, $isUser }) => ($isUser ? theme.color.accent : theme.color.border)};
  border-radius: ${borderRadius.chat};
  border-end-end-radius: ${({ $isUser }) => $isUser && borderRadius.micro};
  border-start-start-radius: ${({ $isUser }) => !$isUser && borderRadius.micro};
  background: ${({ theme, $isUser }) => ($isUser ? theme.color.accent : theme.color.cardHover)};
  color: ${({ theme, $isUser }) => ($isUser ? theme.color.background : theme.color.text)};
  font-size: 0.875rem;
  line-height: 1.5;
  overflow-wrap: anywhere;
  white-space: pre-wrap;
`

const Under = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.75rem;
  min-height: 2.5rem;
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
    <Row $isUser={isUser}>
      {reasoning && (
        <DetailsSection icon="idea" title={t('common:aiHistory.trace.thought')}>
          <Bubble $isUser={false}>{reasoning}</Bubble>
        </DetailsSection>
      )}
      <Bubble $isUser={isUser}>{content}</Bubble>
      <Under>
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
      </Under>
    </Row>
  )
}
