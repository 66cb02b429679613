import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinLargeTarget } from '../base/mixins.ts'

const Label = styled.label`
  display: inline-flex;
  align-items: center;
  gap: 0.625rem;
  min-height: ${({ theme }) => (theme.scaleSize > 16 ? '44px' : '1.5rem')};
  font-weight: ${({ theme }) => theme.component.formControlLabel.fontWeight};
  cursor: pointer;
  ${MixinLargeTarget}

  &:has(:disabled) {
    color: ${({ theme }) => theme.button.disabled.text};
    cursor: not-allowed;
  }
`

const control = css`
  flex-shrink: 0;
  margin: 0;
  border: 2px solid ${({ theme }) => theme.input.border};
  background: ${({ theme }) => theme.input.background};
  cursor: pointer;
  appearance: none;
  ${MixinLargeTarget}

  &:checked {
    border-color: ${({ theme }) => theme.button.accent.background};
    background: ${({ theme }) => theme.button.accent.background};
  }

  &:focus {
    outline: 3px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }

  &:disabled {
    opacity: 0.5;
    cursor: not-allowed;
  }
`

/** Contrast themes paint over every ground, and it is all that tells whether something is on. */
const contrast = css`
  @media (forced-colors: active) {
    border-color: ButtonText;
    background: ButtonFace;
    forced-color-adjust: none;

    &::before {
      background: ButtonText;
    }

    &:is(:checked, [type='checkbox']:indeterminate) {
      border-color: Highlight;
      background: Highlight;
    }

    &:is(:checked, [type='checkbox']:indeterminate)::before {
      background: HighlightText;
    }

    &:focus {
      outline-color: Highlight;
    }
  }
`

const Track = styled.input`
  ${control}
  display: inline-flex;
  align-items: center;
  width: 2.75rem;
  height: 1.5rem;
  padding: 0.1875rem;
  border-radius: ${borderRadius.pill};

  &::before {
    content: '';
    width: 0.875rem;
    height: 0.875rem;
    border-radius: ${borderRadius.round};
    background: ${({ theme }) => theme.input.border};
  }

  &:checked::before {
    background: ${({ theme }) => theme.button.accent.text};
    transform: translateX(1.25rem);
  }

  @media (prefers-reduced-motion: no-preference) {
    &,
    &::before {
      transition: all 0.15s ease-out;
    }
  }

  ${contrast}
`

interface ChoiceProps extends Omit<ComponentProps<'input'>, 'type' | 'ref'> {
  /** Its label. Without one it is named by `aria-label` or `aria-labelledby`. */
  children?: ReactNode
}

const labelled = (control: ReactNode, label: ReactNode) =>
  label ? (
    <Label>
      {control}
      {label}
    </Label>
  ) : (
    control
  )

export const Switch = ({ children, ...rest }: ChoiceProps) =>
  labelled(<Track {...rest} type="checkbox" role="switch" />, children)

const Box = styled.input`
  ${control}
  display: inline-grid;
  place-items: center;
  width: 1.25rem;
  height: 1.25rem;
  border-radius: ${borderRadius.sm};

  &:checked::before {
    content: '';
    width: 0.75rem;
    height: 0.75rem;
    background: ${({ theme }) => theme.button.accent.text};
    clip-path: polygon(14% 47%, 4% 58%, 38% 90%, 97% 24%, 86% 13%, 37% 67%);
  }

  &:indeterminate {
    border-color: ${({ theme }) => theme.component.checkBox.indeterminateColor};
    background: ${({ theme }) => theme.component.checkBox.indeterminateColor};
  }

  &:indeterminate::before {
    content: '';
    width: 0.625rem;
    height: 0.125rem;
    background: ${({ theme }) => theme.input.background};
    clip-path: none;
  }

  ${contrast}
`

/** `indeterminate` tells that some of what it stands for is chosen. */
export const Checkbox = ({
  children,
  indeterminate = false,
  ...rest
}: ChoiceProps & { indeterminate?: boolean }) => {
  const box = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (box.current) box.current.indeterminate = indeterminate
  }, [indeterminate])
  return labelled(<Box {...rest} ref={box} type="checkbox" />, children)
}

const Dot = styled.input`
  ${control}
  display: inline-grid;
  place-items: center;
  width: 1.25rem;
  height: 1.25rem;
  border-radius: ${borderRadius.round};

  &:checked::before {
    content: '';
    width: 0.5rem;
    height: 0.5rem;
    border-radius: ${borderRadius.round};
    background: ${({ theme }) => theme.button.accent.text};
  }

  ${contrast}
`

/** A radio button: one of a group that has the same `name`. */
export const Radio = ({ children, ...rest }: ChoiceProps) =>
  labelled(<Dot {...rest} type="radio" />, children)
