import type { ReactNode } from 'react'
import { styled } from 'styled-components'

const Bar = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.75rem;
  min-height: 2.5rem;
  margin-block: 0.25rem;
`

const Sentence = styled.p`
  flex: 1 1 18rem;
  margin: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.875rem;
  text-wrap: pretty;
`

interface PageIntroProps {
  children: string
  /** Buttons that add something to the list below. */
  actions?: ReactNode
}

/** Each page of the extensions begins with what it is for, and what can be done there. */
export const PageIntro = ({ children, actions }: PageIntroProps) => (
  <Bar>
    <Sentence>{children}</Sentence>
    {actions}
  </Bar>
)
