import type { ComponentProps } from 'react'
import { keyframes, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { activityColors } from '../theme/decorations.ts'

const slide = keyframes`
  50% { transform: translateX(-87.5%); }
`

const Frame = styled.div<{ $border?: string }>`
  position: relative;
  isolation: isolate;
  padding: 3px;
  border-radius: ${borderRadius.frame};
  background: ${({ $border = 'none' }) => $border};
`

const Colors = styled.div`
  position: absolute;
  z-index: -1;
  inset: 0;
  border-radius: inherit;
  overflow: hidden;
  pointer-events: none;

  &::before {
    display: block;
    width: 800%;
    height: 100%;
    background: linear-gradient(270deg, ${activityColors.join(', ')});
    content: '';
  }

  @media (prefers-reduced-motion: no-preference) {
    &::before {
      animation: ${slide} 6s ease infinite;
    }
  }
`

interface AnimatedBorderContainerProps extends ComponentProps<'div'> {
  isAnimating: boolean
  /** The border's colour while nothing is at work. */
  fallbackBorderColor: string
}

/** A frame whose border runs through all colours while something is at work. */
export const AnimatedBorderContainer = ({
  isAnimating,
  fallbackBorderColor,
  children,
  ...rest
}: AnimatedBorderContainerProps) => (
  <Frame {...rest} $border={isAnimating ? undefined : fallbackBorderColor}>
    {isAnimating && <Colors aria-hidden="true" />}
    {children}
  </Frame>
)
