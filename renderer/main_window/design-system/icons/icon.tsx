import type { ComponentProps } from 'react'
import { styled } from 'styled-components'
import type { IconName } from '#shared/theme'
import { VisuallyHidden } from '../type/index.ts'
import type { IconWeight } from './glyphs/glyph.ts'
import { useGlyph } from './use-glyph.ts'

const Wrapper = styled.span`
  display: inline-block;
  flex-shrink: 0;
  line-height: 0;
  pointer-events: auto;
`

/** Keeps the room of an icon that is on its way. */
const Place = styled.span`
  display: inline-block;
`

const PX_PER_REM = 16
/** Up to here a size is meant in rem, above it in pixels of the usual scale. */
const LARGEST_IN_REM = 3
/** From here on, in rem, an icon is a picture, and the usual strokes would look coarse. */
const PICTURE = 2.5

export interface IconProps extends Omit<ComponentProps<'span'>, 'children'> {
  name: IconName
  /** In rem up to 3, above it in pixels; both follow the interface's scale. */
  size?: number
  /** In pixels whatever the scale; wins over `size`. */
  sizeInPx?: number
  color?: string
  weight?: IconWeight
  /** Without it the icon only decorates, and screen readers pass it over. */
  ariaLabel?: string
}

export const Icon = ({ name, size = 1, sizeInPx, color, weight, ariaLabel, style, ...rest }: IconProps) => {
  const Drawing = useGlyph(name)
  const rem = sizeInPx ? sizeInPx / PX_PER_REM : size > LARGEST_IN_REM ? size / PX_PER_REM : size
  const side = sizeInPx ? `${sizeInPx}px` : `${rem}rem`
  return (
    <Wrapper {...rest} style={{ color, ...style }} {...(!ariaLabel && { 'aria-hidden': true })}>
      {Drawing === 'coming' ? (
        <Place style={{ width: side, height: side }} />
      ) : (
        Drawing && (
          <Drawing
            width={side}
            height={side}
            weight={weight ?? (rem < PICTURE ? undefined : 'thin')}
            aria-hidden="true"
          />
        )
      )}
      {ariaLabel && <VisuallyHidden>{ariaLabel}</VisuallyHidden>}
    </Wrapper>
  )
}
