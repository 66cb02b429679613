import type { ComponentType, SVGProps } from 'react'

/** The weights that the interface uses. The build leaves the others of the set out. */
export type IconWeight = 'thin' | 'regular' | 'bold' | 'fill'

export interface GlyphProps extends Omit<SVGProps<SVGSVGElement>, 'ref'> {
  weight?: IconWeight
}

export type Glyph = ComponentType<GlyphProps>
