import { css, keyframes, styled } from 'styled-components'

const sway = keyframes`50% { transform: translateX(-1.5px); }`
const flicker = keyframes`0%, 100% { opacity: 0.4; } 50% { opacity: 1; }`
const fly = keyframes`to { opacity: 0; transform: translateX(170px) scale(0.9); }`
const fadeOut = keyframes`to { opacity: 0; }`

const Picture = styled.svg<{ $isLaunching: boolean }>`
  width: 1.25rem;
  height: 1.25rem;
  animation: ${({ $isLaunching }) =>
    $isLaunching ? css`${fly} 0.5s ease-in forwards` : css`${sway} 1.4s ease-in-out infinite`};

  & > :last-child {
    animation: ${flicker} 0.9s ease-in-out infinite;
  }

  @media (prefers-reduced-motion: reduce) {
    animation: ${({ $isLaunching }) => ($isLaunching ? css`${fadeOut} 0.2s forwards` : 'none')};

    & > :last-child {
      animation: none;
    }
  }
`

interface RocketIconProps {
  /** It flies off; otherwise it waits. */
  launching: boolean
  onLaunchComplete(): void
}

/** Points to the right, where a press sends it. */
export const RocketIcon = ({ launching, onLaunchComplete }: RocketIconProps) => (
  <Picture
    $isLaunching={launching}
    viewBox="0 0 256 256"
    fill="none"
    stroke="currentColor"
    strokeWidth="16"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    onAnimationEnd={onLaunchComplete}
  >
    <path d="M84 92H136C180 92 212 110 232 128C212 146 180 164 136 164H84Z" />
    <path d="M128 92L100 56H68L84 92M128 164L100 200H68L84 164" />
    <path d="M56 104C40 110 28 118 20 128C28 138 40 146 56 152" />
  </Picture>
)
