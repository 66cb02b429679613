import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon } from '../icons/index.ts'

const Line = styled.div`
  display: flex;
  gap: 0.625rem;
  padding: 0.625rem 0.75rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.banner.warning.background};
  color: ${({ theme }) => theme.banner.warning.text};
  font-size: 0.8125rem;
  line-height: 1.45;
  text-wrap: pretty;

  & > :first-child {
    margin-block-start: 0.0625rem;
    color: ${({ theme }) => theme.banner.warning.icon};
  }
`

/** Something works less well than it looks, and here is why. */
export const Notice = ({ children }: { children: ReactNode }) => (
  <Line role="status">
    <Icon name="warningTriangle" size={1.0625} />
    <span>{children}</span>
  </Line>
)
