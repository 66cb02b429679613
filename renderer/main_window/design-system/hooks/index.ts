/**
 * Small behaviours that many components share.
 *
 * For others:
 * - `useReducedMotion`, `useScrollArea`, `useDisclosure` and the others: behaviours that components share
 */

export { focusTitle } from './focus-title.ts'
export { followPresses } from './follow-presses.ts'
export { ignoreSecondPress } from './ignore-second-press.ts'
export { getOnLineStatus, useOnlineStatus } from './online-status.ts'
export { scrollToWhenReady } from './scroll-to-when-ready.ts'
export { hasUnsavedWork, useUnsavedWork } from './unsaved-work.ts'
export { useCopiedFlash } from './use-copied-flash.ts'
export { useCopyText } from './use-copy-text.ts'
export { useDisclosure } from './use-disclosure.ts'
export { useFocusScroll } from './use-focus-scroll.ts'
export { type NavigationBlocker, useNavigationBlocker } from './use-navigation-blocker.ts'
export { useOnePress } from './use-one-press.ts'
export { useReducedMotion } from './use-reduced-motion.ts'
export { useRelativeTime } from './use-relative-time.ts'
export { getCorrectedHref, useRouteMatch } from './use-route-match.ts'
export { useScrollArea } from './use-scroll-area.ts'
export { useScrollToQueryParam } from './use-scroll-to-query-param.ts'
export { useStateRef } from './use-state-ref.ts'
export { useVerticalDragPercent } from './use-vertical-drag-percent.ts'
export { useZoomFactor } from './use-zoom-factor.ts'
export { onElementWanted } from './wanted-elements.ts'
