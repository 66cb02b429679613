import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { type BannerColor, borderRadius } from '#shared/theme'

const Box = styled.div<{ $color: BannerColor }>`
  display: flex;
  gap: 0.75rem;
  padding: 1rem;
  border: 1px solid ${({ theme, $color }) => theme.banner[$color].border};
  border-radius: ${borderRadius.md};
  background: ${({ theme, $color }) => theme.banner[$color].background};
  color: ${({ theme, $color }) => theme.banner[$color].text};
  text-align: start;

  svg {
    flex-shrink: 0;
    width: 1.5rem;
    height: 1.5rem;
    color: ${({ theme, $color }) => theme.banner[$color].icon};
  }
`

const Title = styled.strong`
  display: block;
  font-weight: 600;
`

interface NoticeProps {
  color: BannerColor
  title?: string
  children: ReactNode
}

/** Says in the page what went wrong or needs attention; screen readers tell it at once. */
export const Notice = ({ color, title, children }: NoticeProps) => (
  <Box $color={color} role="alert">
    <svg viewBox="0 0 24 24" aria-hidden="true" fill="none" stroke="currentColor" strokeWidth="2">
      <circle cx="12" cy="12" r="9.5" />
      <path strokeLinecap="round" d="M12 7v6m0 3.5v.01" />
    </svg>
    <div>
      {title && <Title>{title}</Title>}
      {children}
    </div>
  </Box>
)
