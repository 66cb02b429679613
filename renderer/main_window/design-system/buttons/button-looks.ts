import { css, type DefaultTheme } from 'styled-components'

export type ButtonColor =
  | 'primary'
  | 'secondary'
  | 'text'
  | 'context'
  | 'quick'
  | 'simple'
  | 'accent'
  | 'solidAccent'
  | 'subsection'
  | 'negative'
  | 'control'
  | 'danger'

interface Colors {
  text: string
  background: string
  border: string
  hoverText: string
  hoverBackground: string
  hoverBorder?: string
  icon?: string
}

const role =
  (name: 'accent' | 'secondary' | 'danger') =>
  ({ button }: DefaultTheme): Colors =>
    button[name]

/** No frame until it is pointed at: for what stands beside a main action, or in a list of many. */
const quiet = ({ color }: DefaultTheme): Colors => ({
  text: color.textBody,
  background: 'transparent',
  border: 'transparent',
  hoverText: color.text,
  hoverBackground: color.tint,
  hoverBorder: 'transparent',
})

/** A light frame in the link colour: leads on from a card without shouting over its text. */
const leading = ({ color }: DefaultTheme): Colors => ({
  text: color.link,
  background: color.card,
  border: color.border,
  hoverText: color.link,
  hoverBackground: color.accentCard,
  hoverBorder: color.accent,
})

const tinted = ({ color }: DefaultTheme): Colors => ({
  text: color.link,
  background: color.accentCard,
  border: color.accent,
  hoverText: color.text,
  hoverBackground: color.accentCard,
  hoverBorder: color.link,
})

const looks: Record<Exclude<ButtonColor, 'text'>, (theme: DefaultTheme) => Colors> = {
  primary: role('accent'),
  accent: role('accent'),
  secondary: role('secondary'),
  negative: role('danger'),
  danger: role('danger'),
  simple: quiet,
  control: quiet,
  quick: role('secondary'),
  context: leading,
  subsection: leading,
  solidAccent: tinted,
}

/** Links within a text, and actions that should look like one. Everything else has a frame and a size. */
export const isTextStyled = (color: ButtonColor): color is 'text' => color === 'text'

export const buttonColors = (color: Exclude<ButtonColor, 'text'>) => css`
  ${({ theme }) => {
    const look = looks[color](theme)
    return css`
      border-color: ${look.border};
      background: ${look.background};
      color: ${look.text};

      &:hover {
        border-color: ${look.hoverBorder ?? look.hoverBackground};
        background: ${look.hoverBackground};
        color: ${look.hoverText};
      }
    `
  }}
`
