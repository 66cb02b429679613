import { type SVGProps, useId } from 'react'
import { color } from '#shared/theme'

/** One large stroke of the brand's wave, faint enough to stand behind text. */
export const GradientSwooshBackdrop = (props: SVGProps<SVGSVGElement>) => {
  const id = useId()
  return (
    <svg width="505" height="581" viewBox="0 0 505 581" aria-hidden="true" {...props}>
      <linearGradient id={id} x2="0" y2="1">
        <stop stopColor={color.accent_light} />
        <stop offset="1" stopColor={color.primary_dark} />
      </linearGradient>
      <path
        d="M-40 640C-20 330 70 130 210 150S330 460 455 400S520 60 600 -60"
        fill="none"
        stroke={`url(#${id})`}
        strokeWidth="150"
        strokeLinecap="round"
        opacity="0.1"
      />
    </svg>
  )
}

const Wave = ({ edge, ...props }: SVGProps<SVGSVGElement> & { edge: string }) => (
  <svg width="900" height="600" aria-hidden="true" {...props}>
    <path d={`M0 0V${edge}V0Z`} fill={color.tertiary} />
  </svg>
)

export const Wave1 = (props: SVGProps<SVGSVGElement>) => (
  <Wave edge="174C120 150 210 158 320 176S560 206 680 184S840 164 900 177" {...props} />
)

export const Wave2 = (props: SVGProps<SVGSVGElement>) => (
  <Wave edge="112C130 96 220 160 340 184S560 186 660 152S830 112 900 131" {...props} />
)
