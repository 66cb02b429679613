import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Button } from '../buttons/index.ts'
import { animateDarkBg, animateSlideUp } from '../theme/animations.ts'
import { textureSvg } from '../theme/texture.ts'
import { BodyLarge, BodyMedium, TextSize200 } from '../type/index.ts'

/** Above the textures. */
const lifted = css`
  position: relative;
  z-index: 1;
`

/** The page that people see before they are signed in, or when nothing else can be shown. */
export const LandingBase = styled.div`
  position: relative;
  display: flex;
  flex-direction: column;
  justify-content: space-between;
  width: 100%;
  min-height: calc(100vh - 230px);
  background: ${({ theme }) => theme.color.background};
  isolation: isolate;

  &::before,
  &::after {
    position: fixed;
    z-index: -1;
    width: 1500px;
    height: 1500px;
    background: url('${textureSvg}') center / contain no-repeat;
    /* Strongest in the corners, gone before it reaches the text. */
    mask-image: radial-gradient(closest-side, #000 40%, transparent);
    content: '';
    pointer-events: none;
  }

  &::before {
    top: 60vh;
    right: -60vw;
  }

  &::after {
    top: -1000px;
    left: -70vw;
    transform: rotate(180deg);
  }

  @media (prefers-reduced-motion: no-preference) {
    /* Lights up and goes out again. In the light theme it would be a flash of darkness. */
    ${({ theme }) =>
      theme.mode === 'dark' &&
      css`
        animation: ${animateDarkBg} 150ms 2 alternate;
      `}
  }
`

export const LandingOnboardingCard = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  max-width: 800px;
  margin-inline: auto;

  @media (prefers-reduced-motion: no-preference) {
    animation: ${animateSlideUp} 3.5s cubic-bezier(0.1, 0.9, 0.2, 1);
  }
`

/** A panel that lets a little of the textures through. */
export const LandingContentLayout = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  width: 100%;
  max-width: 600px;
  padding: 2rem;
  border-radius: ${borderRadius.frame};
  background: ${({ theme }) => theme.color.background}90;
`

export const LandingBodyLarge = styled(BodyLarge)`
  position: relative;
  top: -15px;
  text-align: center;
`

export const LandingButton = styled(Button)`
  ${lifted}
  margin-block: 1rem 0.5rem;
`

export const LandingTextButton = styled(Button).attrs({ $color: 'text' })`
  ${lifted}
  font-weight: 400;
  ${TextSize200}

  &&:hover {
    text-decoration-line: none;
  }
`

export const InlineBodyMedium = styled(BodyMedium).attrs(({ as = 'span' }) => ({ as }))`
  ${lifted}
  color: ${({ theme }) => theme.color.textBody};
  font-weight: 400;
  text-align: center;
`
