import { css, keyframes } from 'styled-components'

/** Longer than the distance between two lines: where the end falls between them, one has to fade, too. */
const LENGTH = '3rem'
const LONGER = `calc(100% + ${LENGTH})`

/** The mask fades at both ends. Where nothing more is to come, that end of it lies outside. */
const fadedEnds = (axis: 'block' | 'inline') => {
  const place = (along: string, across: string) =>
    axis === 'block' ? `${across} ${along}` : `${along} ${across}`
  const showBegin = keyframes`
    from {
      mask-position: ${place(`-${LENGTH}`, '0')};
      mask-size: ${place(LONGER, '100%')};
    }
    to {
      mask-position: 0 0;
      mask-size: 100% 100%;
    }
  `
  const hideEnd = keyframes`
    from { mask-size: 100% 100%; }
    to { mask-size: ${place(LONGER, '100%')}; }
  `
  return css`
    mask-image: linear-gradient(
      ${axis === 'block' ? 'to bottom' : 'to right'},
      transparent,
      #000 ${LENGTH} calc(100% - ${LENGTH}),
      transparent
    );
    mask-position: ${place(`-${LENGTH}`, '0')};
    mask-size: ${place(`calc(100% + 2 * ${LENGTH})`, '100%')};
    mask-repeat: no-repeat;
    animation:
      ${showBegin} linear both,
      ${hideEnd} linear forwards;
    animation-timeline: scroll(self ${axis});
    animation-range:
      0 ${LENGTH},
      calc(100% - ${LENGTH}) 100%;
    /* What gets the focus stands before the faded part. */
    scroll-padding-${axis}: ${LENGTH};
  `
}

/** Shows that there is more above or below in what scrolls without a bar. */
export const MixinFadesDown = fadedEnds('block')

/** The same for a line that scrolls sideways. */
export const MixinFadesSideways = fadedEnds('inline')
