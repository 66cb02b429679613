import { type SVGProps, useId } from 'react'
import { Figure } from './figure.tsx'

/** The brand mark in the colour of the text around it, shaded as if light fell on it from above. */
export const MarkIcon = (props: SVGProps<SVGSVGElement>) => {
  const id = useId()
  return (
    <svg width="100" height="100" viewBox="0 0 500 500" aria-hidden="true" {...props}>
      <linearGradient id={`${id}warm`} x2="1" y2="1">
        <stop stopColor="#5B52B5" />
        <stop offset="1" stopColor="#EE486F" />
      </linearGradient>
      <linearGradient id={`${id}cool`} x2="0" y2="1">
        <stop stopColor="#7AAFC8" />
        <stop offset="1" stopColor="#0A2E45" />
      </linearGradient>
      <Figure fill="currentColor" />
      <g opacity="0.2" style={{ mixBlendMode: 'multiply' }}>
        <path
          d="M250 250C250 382 376 382 376 250V214"
          fill="none"
          stroke={`url(#${id}warm)`}
          strokeWidth="82"
          strokeLinecap="round"
        />
        <path
          d="M124 402V250"
          fill="none"
          stroke={`url(#${id}cool)`}
          strokeWidth="82"
          strokeLinecap="round"
        />
      </g>
    </svg>
  )
}
