import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'

/** People stand at the end, the assistant at the start; nobody takes the whole width. */
export const BiDirectionalMessageRow = styled.div<{ $isFlexEnd: boolean }>`
  display: flex;
  flex-direction: column;
  align-items: ${({ $isFlexEnd }) => ($isFlexEnd ? 'flex-end' : 'flex-start')};
  align-self: ${({ $isFlexEnd }) => ($isFlexEnd ? 'flex-end' : 'flex-start')};
  min-width: 0;
  max-width: 90%;
`

const ofPerson = css`
  border-color: ${({ theme }) => theme.color.accent};
  border-end-end-radius: ${borderRadius.micro};
  background: ${({ theme }) => theme.color.accent};
  color: ${({ theme }) => theme.color.background};
`

const ofAssistant = css`
  border-color: ${({ theme }) => theme.color.border};
  border-start-start-radius: ${borderRadius.micro};
  background: ${({ theme }) => theme.color.cardHover};
  color: ${({ theme }) => theme.color.text};

  /* Told from the bubble that they stand in. */
  && :is(pre, th, :not(pre) > code) {
    background: ${({ theme }) => theme.color.card};
  }
`

/** The bubble around a message. */
export const MessageContent = styled.div<{ $role: 'user' | 'assistant' }>`
  display: flex;
  flex-direction: column;
  gap: 0.625rem;
  min-width: min(120px, 100%);
  max-width: 100%;
  padding: 0.625rem 0.875rem;
  border: 1px solid;
  border-radius: ${borderRadius.chat};
  ${({ $role }) => ($role === 'user' ? ofPerson : ofAssistant)}
  font-size: 0.875rem;
  line-height: 1.5;
  overflow-wrap: anywhere;

  & > * {
    max-width: 100%;
  }
`

/** What can be done with a message. */
export const UnderBubble = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 0.75rem;
  min-height: 2.5rem;
`
