import { createContext, type ReactNode } from 'react'
import type { HelpTarget } from '#shared/help-links'

/** Shows what a help link leads to. Without it such a link is only its words. */
export const HelpLinkContext = createContext<((target: HelpTarget) => ReactNode) | undefined>(undefined)
