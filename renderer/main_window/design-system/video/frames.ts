import { css, styled } from 'styled-components'
import { borderRadius, color } from '#shared/theme'

const wideScreen = css`
  width: 100%;
  aspect-ratio: 16 / 9;
  border-radius: ${borderRadius.frame};
  overflow: hidden;
`

/** In the place of a video that can't be shown, or not yet. */
export const BlankFrame = styled.div`
  ${wideScreen}
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
  padding: 1rem;
  background: ${({ theme }) => (theme.mode === 'dark' ? theme.color.cardHover : color.neutral_accent_2)};
  color: ${({ theme }) => theme.color.text};
  text-align: center;
`

export const DarkFrame = styled.div`
  ${wideScreen}
  position: relative;
  background: #000;
`
