import { css, styled } from 'styled-components'
import { color } from '#shared/theme'
import { animateFade } from '../theme/animations.ts'

/** The ring of keyboard focus. It wins over whatever outline the element has besides. */
export const MixinFocusVisible = css`
  &:focus-visible {
    outline: 2px dashed ${color.tertiary} !important;
    outline-offset: 2px !important;
    z-index: 100;
  }
`

/**
 * Unseen, but read by screen readers and still reached with the Tab key.
 * @public
 */
export const MixinVisuallyHidden = css`
  position: absolute;
  width: 1px;
  height: 1px;
  margin: 0;
  padding: 0;
  border: 0;
  overflow: hidden;
  clip: rect(0 0 0 0);
  clip-path: inset(50%);
  white-space: nowrap;
`

export const MixinAnimationFade = css`
  animation: ${animateFade} 0.5s ease-in-out;
`

export const MixinAnimationFadeFast = css`
  animation: ${animateFade} 0.1s ease-in-out;
`

/** @public */
export const AnimateFade = styled.div`
  ${MixinAnimationFade}
`
