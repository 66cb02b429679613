import type { ReactNode } from 'react'
import { styled } from 'styled-components'

const Drawing = styled.span`
  position: relative;
  display: inline-grid;
  place-items: center;
  pointer-events: none;

  & > * {
    grid-area: 1 / 1;
  }

  & > svg {
    overflow: visible;
  }

  button:hover & line {
    stroke: ${({ theme }) => theme.color.background};
  }
`

interface RadialWaveformProps {
  /** From 0 to 1, one for each bar. */
  levels: readonly number[]
  /** Width and height, in pixels. */
  size?: number
  /** How far the loudest bar reaches, in pixels. */
  maxBarLen?: number
  stroke?: string
  strokeWidth?: number
  centerIcon?: ReactNode
}

/** A ring of bars that follows what the microphone hears. */
export const RadialWaveform = ({
  levels,
  size = 50,
  maxBarLen = 25,
  stroke = 'currentColor',
  strokeWidth = 4,
  centerIcon,
}: RadialWaveformProps) => (
  <Drawing aria-hidden="true">
    <svg width={size} height={size} viewBox={`${-size / 2} ${-size / 2} ${size} ${size}`} aria-hidden="true">
      {levels.map(
        (level, index) =>
          // A bar without length would still show its round ends.
          level > 0 && (
            <line
              // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its direction
              key={index}
              x1={size / 4}
              x2={size / 4 + level * maxBarLen}
              transform={`rotate(${(index / levels.length) * 360})`}
              stroke={stroke}
              strokeWidth={strokeWidth}
              strokeLinecap="round"
            />
          ),
      )}
    </svg>
    {centerIcon}
  </Drawing>
)
