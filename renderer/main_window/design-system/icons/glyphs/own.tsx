import { CircleIcon } from '@phosphor-icons/react/dist/csr/Circle'
import { CircleNotchIcon } from '@phosphor-icons/react/dist/csr/CircleNotch'
import { keyframes, styled } from 'styled-components'
import { Figure } from '../../brand/figure.tsx'
import { MarkIcon } from '../../brand/mark-icon.tsx'
import { TypingDotsIcon } from '../../brand/typing-dots-icon.tsx'
import type { GlyphProps, IconWeight } from './glyph.ts'

const strokes: Record<IconWeight, number> = { thin: 8, regular: 16, bold: 24, fill: 16 }

/** A drawing in the manner of the set: round ends on a field of 256, thicker with the weight. */
const Drawing = ({ weight = 'regular', lines, ...props }: GlyphProps & { lines: string }) => (
  <svg
    viewBox="0 0 256 256"
    fill="none"
    stroke="currentColor"
    strokeWidth={strokes[weight]}
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    {...props}
  >
    <path d={lines} />
  </svg>
)

const turn = keyframes`
  to { transform: rotate(1turn); }
`

/** Still seen to be at work with reduced motion, without anything racing around. */
const Turning = styled(CircleNotchIcon)`
  animation: ${turn} 1s linear infinite;

  @media (prefers-reduced-motion: reduce) {
    animation-duration: 6s;
  }
`

/** Drawn here: the product's own marks, and what the set lacks. */
export const own = {
  bouncingTyping: ({ weight: _, ...props }: GlyphProps) => <TypingDotsIcon {...props} />,
  circleFilled: (props: GlyphProps) => <CircleIcon {...props} weight="fill" />,
  circularProgress: Turning,
  keySpace: (props: GlyphProps) => (
    <Drawing lines="M40 96v56a16 16 0 0 0 16 16h144a16 16 0 0 0 16-16V96" {...props} />
  ),
  logo: ({ weight: _, ...props }: GlyphProps) => (
    <svg viewBox="62 26 388 440" aria-hidden="true" {...props}>
      <Figure fill="currentColor" />
    </svg>
  ),
  productMark: ({ weight: _, ...props }: GlyphProps) => <MarkIcon {...props} />,
}
