/** Named icons in one hand, and the badge that puts one on a tinted ground. */
export type { IconWeight } from './glyphs/glyph.ts'
export { Icon, type IconProps } from './icon.tsx'
export { IconBadge } from './icon-badge.tsx'
export { type IconName, iconMap } from './icon-map.ts'
