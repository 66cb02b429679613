import type { ComponentProps } from 'react'
import { css, styled } from 'styled-components'
import { firstCharacters } from '#shared/lib'
import { borderRadius, type IconName } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { MixinTruncate } from '../type/index.ts'

/** What goes with the text of a composer. */
export const ChipRow = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
  min-width: 0;
  min-height: 1.625rem;
  padding-inline: 0.25rem;
`

const Pill = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  min-width: 0;
  max-width: 100%;
  min-height: 2rem;
  padding: 0 0.5rem 0 0.625rem;
  border: 0;
  border-radius: ${borderRadius.pill};
  background: ${({ theme }) => theme.color.cardHover};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-size: 0.8125rem;
  cursor: pointer;
  ${MixinLargeTarget}

  &:hover {
    background: ${({ theme }) => theme.color.border};
  }
  ${MixinFocusVisible}
`

const Text = styled.span`
  ${MixinTruncate}
`

const Remove = styled(Icon)`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.textBody};
`

interface RemovableChipProps extends ComponentProps<'button'> {
  icon?: IconName
  text: string
  /** Says what a press does, to those who don't see the cross. */
  label: string
}

/** No more of a text fits, and nobody wants to hear all of it. */
const SHOWN_LENGTH = 60

/** A press anywhere on it takes it away. */
export const RemovableChip = ({ icon, text: fullText, label, ...rest }: RemovableChipProps) => {
  const text = fullText.length > SHOWN_LENGTH ? `${firstCharacters(fullText, SHOWN_LENGTH)}…` : fullText
  return (
    <Pill type="button" title={fullText} aria-description={label} {...rest}>
      {icon && <Icon name={icon} size={1} />}
      <Text>{text}</Text>
      <Remove name="closeX" size={0.75} />
    </Pill>
  )
}

const smallPill = css`
  position: relative;
  isolation: isolate;
  display: inline-flex;
  align-items: center;
  gap: 0.25rem;
  min-width: 0;
  min-height: 2.5rem;
  padding: 0 0.625rem;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  font-weight: 500;

  &::before {
    position: absolute;
    z-index: -1;
    inset: 0.375rem 0;
    border-radius: ${borderRadius.pill};
    background: ${({ theme }) => theme.color.tint};
    content: '';
  }
`

/** A quiet choice beside a composer. What is seen of it is smaller than what can be pressed. */
export const QuietPill = styled.button`
  ${smallPill}
  cursor: pointer;

  &:hover::before {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &:focus-visible {
    outline: none;
  }

  &:focus-visible::before {
    outline: 2px solid ${({ theme }) => theme.color.accent};
  }
`

/** The same for what is only told. */
export const StaticPill = styled.span`
  ${smallPill}
`
