import { css } from 'styled-components'

/** For lists on a coloured ground, which take their colours from there. */
export interface TranslucentLook {
  $translucent: boolean
}

export const quietLine = 'color-mix(in srgb, currentcolor 20%, transparent)'

export const quietText = css<TranslucentLook>`
  ${({ theme, $translucent }) =>
    $translucent ? 'color: inherit; opacity: 0.75;' : `color: ${theme.color.textBody};`}
`
