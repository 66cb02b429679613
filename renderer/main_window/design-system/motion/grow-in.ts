import { css } from 'styled-components'

/** For what comes in above other things: it pushes them away little by little. */
export const MixinGrowIn = css`
  @media (prefers-reduced-motion: no-preference) {
    interpolate-size: allow-keywords;
    transition:
      height 0.2s ease-out,
      opacity 0.2s ease-out;

    @starting-style {
      height: 0;
      opacity: 0;
    }
  }
`
