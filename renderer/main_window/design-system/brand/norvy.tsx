import type { SVGProps } from 'react'
import { color } from '#shared/theme'

/** Norvy, who listens: the head of the brand mark with ears for every voice, and the mark's wave for a body. */
export const SvgNorvy = (props: SVGProps<SVGSVGElement>) => (
  <svg width="240" height="240" viewBox="0 0 240 240" aria-hidden="true" {...props}>
    <ellipse cx="120" cy="222" rx="58" ry="8" fill={color.primary_dark} opacity="0.12" />
    <path
      d="M66 150C34 150 24 128 30 112M174 150C206 150 218 122 208 100"
      fill="none"
      stroke="#D93A61"
      strokeWidth="16"
      strokeLinecap="round"
    />
    <path
      d="M120 36C166 36 190 70 190 122C190 182 166 216 120 216S50 182 50 122C50 70 74 36 120 36Z"
      fill={color.tertiary}
    />
    <path d="M120 36V20" stroke="#D93A61" strokeWidth="8" strokeLinecap="round" />
    <circle cx="120" cy="15" r="11" fill={color.accent_2_light} />
    <rect x="68" y="66" width="104" height="72" rx="34" fill={color.primary_dark} />
    <g fill="#FFFFFF">
      <ellipse cx="98" cy="98" rx="8" ry="11" />
      <ellipse cx="142" cy="98" rx="8" ry="11" />
    </g>
    <path d="M110 117Q120 126 130 117" fill="none" stroke="#FFFFFF" strokeWidth="5" strokeLinecap="round" />
    <path
      d="M92 172V178M106 164V186M120 156V194M134 164V186M148 172V178"
      stroke="#FFFFFF"
      strokeWidth="7"
      strokeLinecap="round"
    />
  </svg>
)
