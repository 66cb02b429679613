/** The texts that found no place to be typed. */
export { BackgroundContentBadge } from './background-content-badge.tsx'
export { useBackgroundPaste } from './use-background-paste.ts'
