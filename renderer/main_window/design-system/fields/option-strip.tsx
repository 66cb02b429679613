import { useId } from 'react'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { focusRing } from '../base/mixins.ts'
import type { Option, OptionsProps } from './options.ts'

const Strip = styled.div`
  display: inline-flex;
  flex-shrink: 0;
  max-width: 100%;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
`

const Segment = styled.label`
  position: relative;
  display: inline-flex;
  flex: 1 1 auto;
  align-items: center;
  justify-content: center;
  min-width: 3.5rem;
  min-height: 2.5rem;
  padding: 0.25rem 0.75rem;
  color: ${({ theme }) => theme.color.text};
  font-size: 0.8125rem;
  text-align: center;
  cursor: pointer;

  & + & {
    border-inline-start: 1px solid ${({ theme }) => theme.input.border};
  }

  &:first-child {
    border-start-start-radius: ${borderRadius.sm};
    border-end-start-radius: ${borderRadius.sm};
  }

  &:last-child {
    border-start-end-radius: ${borderRadius.sm};
    border-end-end-radius: ${borderRadius.sm};
  }

  &:has(:checked) {
    background: ${({ theme }) => theme.button.accent.background};
    color: ${({ theme }) => theme.button.accent.text};
    font-weight: 600;
  }

  &:has(:focus-visible) {
    z-index: 1;
    ${focusRing}
  }

  &:has(:disabled) {
    opacity: 0.55;
    cursor: default;
  }

  input {
    position: absolute;
    inset: 0;
    margin: 0;
    opacity: 0;
    cursor: inherit;
  }

  @media (forced-colors: active) {
    &:has(:checked) {
      background: Highlight;
      color: HighlightText;
      forced-color-adjust: none;
    }
  }
`

/** A choice like that of `OptionCards`, on one line, for the rows of lists. */
export const OptionStrip = <Value extends string>({
  label,
  options,
  value,
  disabled,
  onChange,
}: OptionsProps<Value, Pick<Option<Value>, 'value' | 'label'>>) => {
  const name = useId()
  return (
    <Strip role="radiogroup" aria-label={label}>
      {options.map((option) => (
        <Segment key={option.value}>
          <input
            type="radio"
            name={name}
            checked={option.value === value}
            disabled={disabled}
            onChange={() => onChange(option.value)}
          />
          {option.label}
        </Segment>
      ))}
    </Strip>
  )
}
