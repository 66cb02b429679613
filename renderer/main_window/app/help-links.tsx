import { lazy, type ReactNode, Suspense } from 'react'
import { HelpLinkContext } from '#renderer/navigation'
import type { HelpTarget } from '#shared/help-links'

const HelpTargetButton = lazy(async () => ({ default: (await import('#renderer/help')).HelpTargetButton }))

const showTarget = (target: HelpTarget) => (
  <Suspense fallback={null}>
    <HelpTargetButton target={target} />
  </Suspense>
)

/** Has every text show its help links as buttons. */
export const HelpLinks = ({ children }: { children: ReactNode }) => (
  <HelpLinkContext value={showTarget}>{children}</HelpLinkContext>
)
