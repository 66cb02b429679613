import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { CircularProgress } from '../kit/index.ts'

const Block = styled.div`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  min-height: 3rem;
  padding: 0.25rem 0.25rem 0.25rem 0.75rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.tint};
  color: ${({ theme }) => theme.color.text};
  font-size: 0.875rem;
  line-height: 1.45;
`

const Turning = styled(CircularProgress)`
  flex-shrink: 0;
  width: 1.25rem;
  height: 1.25rem;
`

const Words = styled.div`
  flex: 1;
  min-width: 0;
  padding-block: 0.25rem;
  overflow-wrap: break-word;
`

const Done = styled(Block)`
  flex-direction: column;
  align-items: stretch;
  gap: 0.625rem;
  padding: 0.75rem;
  text-align: center;
  text-wrap: balance;

  & > button {
    width: 100%;
  }
`

const Failure = styled(Block)`
  align-items: flex-start;
  padding: 0.5rem 0.75rem;
  background: ${({ theme }) => theme.banner.error.background};
  color: ${({ theme }) => theme.banner.error.text};

  strong {
    display: block;
    font-weight: 600;
  }

  & > svg {
    margin-block-start: 0.375rem;
    color: ${({ theme }) => theme.banner.error.icon};
  }
`

interface TextStatusProps {
  state: 'running' | 'done' | 'failed'
  /** Of a failure. */
  title?: string
  /** What happens, in a few words; after a failure, what to do now. */
  children: ReactNode
  /** A round button while it runs, such as "Stop"; a wide one once it is done. */
  action?: ReactNode
}

/**
 * Tells what a text is doing. Its states replace one another in one place, so that the eye never searches for
 * them.
 */
export const TextStatus = ({ state, title, children, action }: TextStatusProps) => {
  if (state === 'failed')
    return (
      <Failure role="alert">
        <Icon name="warningTriangle" size={1.125} />
        <Words>
          <strong>{title}</strong>
          {children}
        </Words>
        {action}
      </Failure>
    )
  if (state === 'done')
    return (
      <Done role="status">
        {children}
        {action}
      </Done>
    )
  return (
    <Block role="status">
      <Turning />
      <Words>{children}</Words>
      {action}
    </Block>
  )
}
