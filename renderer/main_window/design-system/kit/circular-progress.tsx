import type { ComponentProps } from 'react'
import { css, keyframes, styled } from 'styled-components'

const turn = keyframes`
  to { transform: rotate(1turn); }
`

const Ring = styled.svg<{ $turns: boolean }>`
  width: 2.5rem;
  height: 2.5rem;
  color: ${({ theme }) => theme.color.accent};
  ${({ $turns }) =>
    $turns &&
    css`
      animation: ${turn} 0.9s linear infinite;

      /* Still seen to be at work, without anything racing around. */
      @media (prefers-reduced-motion: reduce) {
        animation-duration: 6s;
      }
    `}
`

interface CircularProgressProps extends ComponentProps<'svg'> {
  /** Without it the ring only accompanies a text that says the same. */
  label?: string
  /** In percent. Without it the ring turns, as nobody knows how long it takes. */
  value?: number
}

export const CircularProgress = ({ label, value, ...rest }: CircularProgressProps) => (
  <Ring
    {...rest}
    $turns={value === undefined}
    viewBox="0 0 40 40"
    {...(label ? { role: 'progressbar', 'aria-label': label } : { 'aria-hidden': true })}
  >
    <circle cx="20" cy="20" r="17" fill="none" stroke="currentColor" strokeWidth="4" opacity="0.2" />
    <path
      d="M20 3a17 17 0 1 1 0 34a17 17 0 1 1 0-34"
      pathLength={100}
      strokeDasharray={`${value ?? 25} 100`}
      fill="none"
      stroke="currentColor"
      strokeWidth="4"
      strokeLinecap="round"
    />
  </Ring>
)
