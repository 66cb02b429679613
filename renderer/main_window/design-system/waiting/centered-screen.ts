import { keyframes, styled } from 'styled-components'
import { MixinAnimationFadeFast } from '../base/mixins.ts'
import { CircularProgress } from '../kit/circular-progress.tsx'

/** A screen with nothing but a few things in its middle. */
export const CenteredScreen = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 16px;
  min-height: 90vh;
  padding: 1rem;
  text-align: center;

  @media (prefers-reduced-motion: no-preference) {
    ${MixinAnimationFadeFast}
  }
`

const appear = keyframes`
  from {
    opacity: 0;
    visibility: hidden;
  }
`

/** A way out for those who think that it hangs. While all goes well, it is never seen. */
export const LateWayOut = styled.div`
  animation: ${appear} 0.5s 4s backwards;
`

export const SpacedProgress = styled(CircularProgress)`
  margin: 16px;
`
