/** Small behaviours that many components share. */
export { useCopiedFlash } from './use-copied-flash.ts'
export { useNavigationBlocker } from './use-navigation-blocker.ts'
export { useReducedMotion } from './use-reduced-motion.ts'
export { getCorrectedHref, useRouteMatch } from './use-route-match.ts'
