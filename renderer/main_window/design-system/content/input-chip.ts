import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'

/** What can be said or done right now. It looks the same on every screen, and nothing else looks like it. */
export const InputChip = styled.span<{ $onSheet?: boolean }>`
  display: inline-block;
  width: fit-content;
  max-width: 100%;
  padding: 0.25rem 0.75rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme, $onSheet }) => theme.color[$onSheet ? 'accentCard' : 'card']};
  color: ${({ theme }) => theme.color.text};
  font-size: 1rem;
  font-weight: 600;
  line-height: 1.5;
  text-align: start;
  overflow-wrap: anywhere;
`

/** A key as it stands on the keyboard. */
export const KeyCap = styled.kbd`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  min-width: 1.75rem;
  height: 1.75rem;
  padding-inline: 0.4375rem;
  border: 1px solid color-mix(in srgb, ${({ theme }) => theme.color.text} 30%, transparent);
  border-bottom-width: 2px;
  border-radius: ${borderRadius.sm};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.8125rem;
  font-weight: 500;
  line-height: 1;
`
