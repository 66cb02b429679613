import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { TextSize90 } from '../type/index.ts'

export const SimpleTabContainer = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 10px;
`

/** One of a row of choices, of which one is shown. */
export const SimpleTab = styled.button.attrs<{ isActive?: boolean }>(
  ({ isActive = false, type = 'button' }) => ({
    type,
    'aria-pressed': isActive,
    isActive: undefined,
  }),
)`
  min-height: 2rem;
  padding: 0.375rem 0.875rem;
  border: 0;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.cardHover};
  color: ${({ theme }) => theme.color.textBody};
  font-weight: 500;
  ${TextSize90}
  cursor: pointer;
  ${MixinFocusVisible}
  ${MixinLargeTarget}

  &[aria-pressed='true'] {
    background: ${({ theme }) => theme.color.accent};
    color: ${({ theme }) => theme.color.background};
  }

  &:hover {
    background: ${({ theme }) => theme.color.secondary};
    color: ${({ theme }) => theme.color.background};
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      color 0.2s,
      background-color 0.2s;
  }
`

/** Limits the list below it to one kind. */
export const FilterTabs = styled(SimpleTabContainer).attrs({ role: 'group' })`
  margin-block: 0.25rem 0.5rem;
`
