import { css, styled } from 'styled-components'
import { borderRadius, color } from '#shared/theme'
import { animateFade } from '../theme/animations.ts'

/** The ring of keyboard focus, for what shows it in the place of a part that nobody sees. */
export const focusRing = css`
  outline: 2px dashed ${color.tertiary} !important;
  outline-offset: 2px !important;
`

/** Shows the ring of keyboard focus. It wins over whatever outline the element has besides. */
export const MixinFocusVisible = css`
  &:focus-visible {
    ${focusRing}
    z-index: 100;
  }
`

/** A card that is one large button: it acts wherever it is pressed. */
export const MixinCardButton = css`
  display: flex;
  align-items: center;
  gap: 0.75rem;
  width: 100%;
  min-width: 0;
  min-height: 2.75rem;
  padding: 0.5rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  cursor: pointer;
  ${MixinFocusVisible}

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }
`

/**
 * Lets a small button answer to the pointer on 40 px of height, which head and eyes can hit. Sideways it grows
 * only into the gap to its neighbour.
 */
export const MixinLargeTarget = css`
  position: relative;

  &::after {
    position: absolute;
    inset-block: min(0px, (100% - 2.5rem) / 2);
    inset-inline: clamp(-0.25rem, (100% - 2.5rem) / 2, 0px);
    content: '';
  }
`

/** Unseen, but read by screen readers and still reached with the Tab key. */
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
