/** Named icons in one hand, the badge that puts one on a tinted ground, and pictures that one stands in for. */

export type { IconName } from '#shared/theme'
export type { IconWeight } from './glyphs/glyph.ts'
export { Icon, /** @public */ type IconProps } from './icon.tsx'
export { IconBadge } from './icon-badge.tsx'
export { PictureFrame, PictureOrIcon } from './picture-or-icon.tsx'
export { loadIcons } from './use-glyph.ts'
