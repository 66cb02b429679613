import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { buttonBaseStyles } from '../buttons/index.ts'
import { MixinTruncate, TextSize85 } from '../type/index.ts'

interface PillLook {
  $variant?: 'active'
}

const active = css`
  background: ${({ theme }) => theme.color.accent};
  color: ${({ theme }) => theme.color.background};
`
const resting = css`
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.secondary};
`

/** A chip to press. Under the pointer it shows the state that a press would bring. */
export const Pill = styled.button.attrs<PillLook>(({ type = 'button' }) => ({ type }))`
  ${buttonBaseStyles}
  max-width: 100%;
  min-height: 24px;
  padding-inline: 0.75rem;
  border: 0;
  border-radius: ${borderRadius.pill};
  font-weight: 400;
  ${TextSize85}
  ${({ $variant }) => ($variant === 'active' ? active : resting)}

  &:hover {
    ${({ $variant }) => ($variant === 'active' ? resting : active)}
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent} !important;
    outline-offset: 1px !important;
  }
`

export const PillLabel = styled.span<PillLook>`
  ${MixinTruncate}
  ${({ $variant }) => $variant === 'active' && 'text-transform: uppercase;'}
`
