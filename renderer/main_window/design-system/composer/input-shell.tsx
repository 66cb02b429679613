import type { ReactNode } from 'react'
import { type DefaultTheme, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'

type Variant = 'control' | 'create' | 'automate' | 'neutral'

const borderOf = ({ color }: DefaultTheme, variant: Variant | undefined) =>
  variant === 'neutral' ? color.border : color[variant ?? 'accent']
const ringOf = ({ color }: DefaultTheme, variant: Variant | undefined) =>
  color[variant && variant !== 'neutral' ? variant : 'accent']

const Frame = styled.div<{ $variant?: Variant }>`
  position: relative;
  display: flex;
  flex-direction: column;
  gap: 0.25rem;
  min-width: 0;
  padding: 0.5rem;
  border: 1px solid ${({ theme, $variant }) => borderOf(theme, $variant)};
  border-radius: ${borderRadius.choice};
  background: ${({ theme }) => theme.input.background};

  &:focus-within {
    border-color: ${({ theme, $variant }) => ringOf(theme, $variant)};
    box-shadow: 0 0 0 1px ${({ theme, $variant }) => ringOf(theme, $variant)};
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      border-color 0.1s,
      box-shadow 0.1s;
  }
`

const Footer = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem;
`

const Group = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  min-width: 0;

  &:last-child {
    margin-inline-start: auto;
  }
`

interface InputShellProps {
  /** The text area, and what belongs to the text. */
  children: ReactNode
  /** What decides how the text is taken. */
  footerLeading?: ReactNode
  /** What sends it. */
  footer?: ReactNode
  /** What the text is for. */
  variant?: Variant
  id?: string
  className?: string
}

/** The frame of every composer. */
export const InputShell = ({ children, footerLeading, footer, variant, ...rest }: InputShellProps) => (
  <Frame {...rest} $variant={variant}>
    {children}
    {(footer || footerLeading) && (
      <Footer>
        {footerLeading && <Group>{footerLeading}</Group>}
        {footer && <Group>{footer}</Group>}
      </Footer>
    )}
  </Frame>
)
