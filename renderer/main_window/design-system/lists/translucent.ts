import { css } from 'styled-components'
import { MixinAdjacentRowDivider } from './action-list-kit.ts'

/** For lists on a coloured ground, which take their colours from there. */
export interface TranslucentLook {
  $translucent: boolean
}

export const quietLine = 'color-mix(in srgb, currentcolor 20%, transparent)'

export const quietText = css<TranslucentLook>`
  ${({ theme, $translucent }) =>
    $translucent ? 'color: inherit; opacity: 0.75;' : `color: ${theme.color.textBody};`}
`

/** Between what follows each other. */
export const rowDivider = css<TranslucentLook>`
  ${({ theme }) => MixinAdjacentRowDivider(theme)}
  ${({ $translucent }) =>
    $translucent &&
    css`
      &&& {
        border-color: ${quietLine};
      }
    `}
`
