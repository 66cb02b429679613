import type { FocusEventHandler, MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'

const Round = styled.button`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 1.5rem;
  min-width: 24px;
  height: 1.5rem;
  min-height: 24px;
  margin-inline-end: -0.25rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.round};
  background: none;
  color: ${({ theme }) => theme.color.text};
  cursor: pointer;
  ${MixinFocusVisible}
  ${MixinLargeTarget}
`

interface ClearButtonProps {
  onClear(): void
  onBlur?: FocusEventHandler
}

/** Empties the field that it stands in, and leaves the focus there. */
export const ClearButton = ({ onClear, onBlur }: ClearButtonProps) => {
  const { t } = useTranslation()
  const clear = ({ currentTarget }: MouseEvent<HTMLButtonElement>) => {
    currentTarget.parentElement?.querySelector('input')?.focus()
    onClear()
  }
  return (
    <Round
      type="button"
      aria-label={t('common:clear')}
      // Else the field would be left for a moment, and take what it holds for a choice.
      onMouseDown={(event) => event.preventDefault()}
      onClick={clear}
      onBlur={onBlur}
    >
      <Icon name="closeX" size={1} />
    </Round>
  )
}
