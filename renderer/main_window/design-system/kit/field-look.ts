import { css } from 'styled-components'
import { borderRadius } from '#shared/theme'

export type FieldSize = 'small' | 'medium'

const heights: Record<FieldSize, string> = { small: '2.5rem', medium: '2.75rem' }

/** The frame of everything that takes a value: text fields, selects, searches. */
export const fieldFrame = css<{ $size?: FieldSize; $invalid?: boolean }>`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  min-height: ${({ $size = 'medium' }) => heights[$size]};
  padding-inline: 0.75rem;
  border: 1px solid ${({ theme, $invalid }) => ($invalid ? theme.color.error : theme.input.border)};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.input.background};
  color: ${({ theme }) => theme.color.text};

  &:focus-within {
    border-color: ${({ theme, $invalid }) => theme.color[$invalid ? 'error' : 'accent']};
    box-shadow: 0 0 0 1px ${({ theme, $invalid }) => theme.color[$invalid ? 'error' : 'accent']};
  }

  &:has(:disabled:first-of-type),
  &:disabled {
    border-color: ${({ theme }) => theme.button.disabled.border};
    background: ${({ theme }) => theme.button.disabled.background};
    color: ${({ theme }) => theme.button.disabled.text};
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      border-color 0.1s,
      box-shadow 0.1s;
  }
`
