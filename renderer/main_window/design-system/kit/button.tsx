import type { AnchorHTMLAttributes, ButtonHTMLAttributes } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius, transition } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'

type ButtonColor = 'primary' | 'secondary' | 'text'

interface Look {
  $color?: ButtonColor
}

const framed = (role: 'accent' | 'secondary') => css`
  display: inline-flex;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  min-width: 2.75rem;
  min-height: 2.75rem;
  padding: 0.5rem 1.25rem;
  border: 1px solid ${({ theme }) => theme.button[role].border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.button[role].background};
  color: ${({ theme }) => theme.button[role].text};
  font-weight: 600;

  &:hover {
    border-color: ${({ theme }) => theme.button[role].hoverBackground};
    background: ${({ theme }) => theme.button[role].hoverBackground};
    color: ${({ theme }) => theme.button[role].hoverText};
  }
`

const textStyled = css`
  display: inline-flex;
  align-items: center;
  min-height: 2.75rem;
  padding: 0 0.5rem;
  border: 0;
  border-radius: ${borderRadius.sm};
  background: none;
  color: ${({ theme }) => theme.color.link};
  font-weight: 600;
  text-decoration: underline !important;
  text-underline-offset: 0.2em;

  &:hover {
    color: ${({ theme }) => theme.color.text};
  }
`

const looks = { primary: framed('accent'), secondary: framed('secondary'), text: textStyled }

const look = css<Look>`
  font-size: 1rem;
  line-height: 1.5;
  text-align: center;
  cursor: pointer;
  ${({ $color = 'primary' }) => looks[$color]}
  ${MixinFocusVisible}

  @media (prefers-reduced-motion: no-preference) {
    transition:
      color ${transition.default},
      background-color ${transition.default},
      border-color ${transition.default};
  }
`

const PushButton = styled.button<Look>`
  ${look}
`
const LinkButton = styled.a<Look>`
  ${look}
`

type ButtonProps = Look &
  (
    | ({ href: string } & AnchorHTMLAttributes<HTMLAnchorElement>)
    | ({ href?: undefined } & ButtonHTMLAttributes<HTMLButtonElement>)
  )

/** A push button, or with `href` a link of the same look. */
export const Button = (props: ButtonProps) =>
  props.href === undefined ? <PushButton type="button" {...props} /> : <LinkButton {...props} />
