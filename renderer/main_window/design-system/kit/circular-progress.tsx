import type { ComponentProps } from 'react'
import { keyframes, styled } from 'styled-components'

const turn = keyframes`
  to { transform: rotate(1turn); }
`

const Ring = styled.svg`
  width: 2.5rem;
  height: 2.5rem;
  color: ${({ theme }) => theme.color.accent};
  animation: ${turn} 0.9s linear infinite;

  /* Still seen to be at work, without anything racing around. */
  @media (prefers-reduced-motion: reduce) {
    animation-duration: 6s;
  }
`

/** Without a label it only accompanies a text that says the same. */
export const CircularProgress = ({ label, ...rest }: ComponentProps<'svg'> & { label?: string }) => (
  <Ring
    {...rest}
    viewBox="0 0 40 40"
    {...(label ? { role: 'progressbar', 'aria-label': label } : { 'aria-hidden': true })}
  >
    <circle cx="20" cy="20" r="17" fill="none" stroke="currentColor" strokeWidth="4" opacity="0.2" />
    <path
      d="M20 3a17 17 0 0 1 17 17"
      fill="none"
      stroke="currentColor"
      strokeWidth="4"
      strokeLinecap="round"
    />
  </Ring>
)
