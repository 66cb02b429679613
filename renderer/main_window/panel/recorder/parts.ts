import { keyframes, styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { borderRadius, RECORD_RED } from '#shared/theme'

export const Card = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.875rem;
  min-width: 0;
  padding: 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.choice};
  font-size: 0.875rem;
  line-height: 1.5;

  &:focus {
    outline: none;
  }
`

export const Title = styled.h2`
  margin: 0;
  font-size: 1rem;
  font-weight: 600;
`

export const Muted = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

export const Line = styled.div`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  min-width: 0;
`

export const Badge = styled.span`
  display: grid;
  flex-shrink: 0;
  place-items: center;
  width: 2.5rem;
  height: 2.5rem;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.automate};
  color: ${({ theme }) => theme.color.background};
`

/** Two buttons that share the width; below each other where their words are long. */
export const Halves = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(9.5rem, 100%), 1fr));
  gap: 0.75rem;

  & > * {
    min-height: 2.75rem;
  }
`

export const WideButton = styled(EasyButton)`
  width: 100%;
  min-height: 2.75rem;
`

export const LinkButton = styled(Button).attrs({ $color: 'text', $size: 'small' })`
  align-self: center;
  min-height: 2.5rem;
`

const pulse = keyframes`50% { opacity: 0.35; }`

export const RecordDot = styled.span`
  flex-shrink: 0;
  width: 0.875rem;
  height: 0.875rem;
  border-radius: ${borderRadius.round};
  background: ${RECORD_RED};
  forced-color-adjust: none;

  @media (prefers-reduced-motion: no-preference) {
    animation: ${pulse} 1.6s infinite;
  }
`

/** Reads well from across the room: whoever records looks at another program. */
export const Time = styled.p`
  margin: 0;
  font-size: 2rem;
  font-variant-numeric: tabular-nums;
  font-weight: 600;
  line-height: 1.2;

  small {
    color: ${({ theme }) => theme.color.textBody};
    font-size: 0.9375rem;
    font-weight: 400;
  }
`

export const IdleWarning = styled.div`
  padding: 0.75rem;
  border: 2px solid ${RECORD_RED};
  border-radius: ${borderRadius.md};

  p {
    margin: 0;
  }

  strong {
    font-weight: 600;
  }
`
