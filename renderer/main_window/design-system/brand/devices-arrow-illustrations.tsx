import type { SVGProps } from 'react'
import { color } from '#shared/theme'

const Device = (props: SVGProps<SVGGElement>) => (
  <g fill="none" stroke="currentColor" strokeWidth="2" strokeLinecap="round" {...props}>
    <rect width="33.6" height="56" rx="4" />
    <path d="M13.3 5h7" />
  </g>
)

/** What is done on the device in front goes to the one behind it. */
export const DevicesArrowLeftIllustration = (props: SVGProps<SVGSVGElement>) => (
  <svg width="100" height="100" viewBox="0 0 100 100" aria-hidden="true" {...props}>
    <Device opacity="0.3" transform="translate(9 31.5) rotate(-18.875)" />
    <Device transform="translate(53 34)" />
    <path
      d="M71 26C62 8 38 4 24 17M22.5 8.5L23 18.5L33 19"
      fill="none"
      stroke={color.error_light}
      strokeWidth="3"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </svg>
)

export const DevicesArrowRightIllustration = (props: SVGProps<SVGSVGElement>) => (
  <svg width="100" height="100" viewBox="0 0 100 100" aria-hidden="true" {...props}>
    <g transform="translate(100) scale(-1 1)">
      <DevicesArrowLeftIllustration />
    </g>
  </svg>
)
