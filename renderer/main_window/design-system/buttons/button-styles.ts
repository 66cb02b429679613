import { css } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { TextSize90, TextSize100, TextSize200 } from '../type/index.ts'

export type ButtonSize = 'xsmall' | 'small' | 'medium' | 'large' | 'quick'

const calmTransition = css`
  @media (prefers-reduced-motion: no-preference) {
    &,
    & * {
      transition: all 0.1s ease-out;
    }
  }
`

export const buttonBaseStyles = css`
  display: inline-flex;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  padding: 0.25rem 0.5rem;
  border: 1px solid transparent;
  border-radius: ${borderRadius.md};
  font-weight: 500;
  line-height: 1.25;
  text-align: center;
  text-underline-offset: 0.15rem;
  transform-origin: center;
  cursor: pointer;
  ${calmTransition}
  ${MixinFocusVisible}
  ${MixinLargeTarget}
`

/** Runs along in a text as a link does. */
export const textButtonBaseStyles = css`
  display: inline-flex;
  align-items: center;
  gap: 0.25rem;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.micro};
  background: none;
  color: ${({ theme }) => theme.color.link};
  font-size: inherit;
  font-weight: 500;
  line-height: inherit;
  text-align: start;
  text-decoration-color: color-mix(in srgb, currentcolor 40%, transparent);
  text-underline-offset: 0.2em;
  cursor: pointer;
  ${calmTransition}
  ${MixinFocusVisible}
  ${MixinLargeTarget}

  /* Within a text it leaves the lines above and below alone. */
  p &::after {
    content: none;
  }

  /* Told from the text around it by more than its colour, links too. */
  && {
    text-decoration-line: underline;
  }

  &:hover {
    color: ${({ theme }) => theme.color.text};
    text-decoration-color: currentcolor;
  }
`

export const sizeStyles = {
  xsmall: css`
    width: 100%;
    min-height: 24px;
    padding: 0.125rem 0.5rem;
    border-radius: ${borderRadius.sm};
    ${TextSize90}
  `,
  small: css`
    min-height: 2rem;
    padding: 0.25rem 0.625rem;
    ${TextSize90}
  `,
  medium: css`
    width: fit-content;
    max-width: 100%;
    padding: 0.625rem;
    ${TextSize100}
  `,
  large: css`
    width: 100%;
    padding: 0.875rem;
    ${TextSize200}
  `,
  quick: css`
    padding: 0.625rem 0.875rem;
    ${TextSize100}
  `,
} satisfies Record<ButtonSize, unknown>

/** The same sizes for an enlarged interface, as targets that are easy to hit. */
export const aaaSizeStyles = {
  xsmall: css`
    min-height: 2.25rem;
    padding: 0.25rem 0.5rem;
    ${TextSize90}
  `,
  small: css`
    min-width: 44px;
    min-height: 2.75rem;
    padding: 0.25rem 0.75rem;
    ${TextSize90}
  `,
  medium: css`
    width: fit-content;
    min-width: 44px;
    max-width: 100%;
    min-height: 44px;
    padding: 0.75rem;
    ${TextSize100}
  `,
  large: css`
    width: 100%;
    min-width: 44px;
    min-height: 44px;
    padding: 1rem;
    ${TextSize200}
  `,
  quick: css`
    min-width: 44px;
    min-height: 44px;
    padding: 0.75rem 1rem;
    ${TextSize100}
  `,
} satisfies Record<ButtonSize, unknown>

export const disabledButtonStyles = css`
  border-color: ${({ theme }) => theme.button.disabled.border};
  background: ${({ theme }) => theme.button.disabled.background};
  color: ${({ theme }) => theme.button.disabled.text};
  cursor: not-allowed;

  svg {
    color: ${({ theme }) => theme.button.disabled.icon};
  }

  &:hover {
    border-color: ${({ theme }) => theme.button.disabled.border};
    background: ${({ theme }) => theme.button.disabled.hoverBackground};
    color: ${({ theme }) => theme.button.disabled.hoverText};
  }
`

export const disabledTextButtonStyles = css`
  border-color: ${({ theme }) => theme.button.disabled.border};
  color: ${({ theme }) => theme.button.disabled.text};
  opacity: 0.9;
  cursor: not-allowed;

  &:hover {
    color: ${({ theme }) => theme.button.disabled.text};
  }
`
