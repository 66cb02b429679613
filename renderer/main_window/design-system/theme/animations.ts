import { keyframes } from 'styled-components'

export const animateSlideUp = keyframes`
  from {
    opacity: 0;
    clip-path: inset(0 0 100% 0);
    transform: translateY(10%);
  }
  /* The last rows are there soon, however long the rest takes to settle. */
  30% {
    clip-path: inset(0);
  }
  to {
    opacity: 1;
    clip-path: inset(0);
    transform: none;
  }
`

export const animateDarkBg = keyframes`
  from { background-color: transparent; }
  to { background-color: #062844; }
`

export const animateFade = keyframes`
  from { opacity: 0; }
  to { opacity: 1; }
`
