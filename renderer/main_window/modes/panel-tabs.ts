import type { IconName } from '#shared/theme'
import { createModes } from './create-tasks.ts'
import type { PanelMode } from './panel-modes.ts'

interface PanelTabDescription {
  readonly id: string
  readonly titleKey: string
  readonly icon: IconName
  /** The modes of the composer that belong to the tab. */
  readonly modes: readonly PanelMode[]
}

/** The panel's tabs, in the order in which they stand there. */
export const PANEL_TABS = [
  { id: 'control', titleKey: 'common:control', icon: 'command', modes: ['control'] },
  { id: 'create', titleKey: 'common:create', icon: 'sparkles', modes: createModes },
  { id: 'automate', titleKey: 'common:automate', icon: 'ai', modes: ['automate'] },
] as const satisfies readonly PanelTabDescription[]

export type PanelTab = (typeof PANEL_TABS)[number]['id']

/** The tab to which a mode belongs; false for "Auto", which belongs to none. */
export const tabOfMode = (mode: PanelMode): PanelTab | false =>
  PANEL_TABS.find(({ modes }) => (modes as readonly PanelMode[]).includes(mode))?.id ?? false

/** The one colour of the panel while its composer is in this mode. */
export const toneOfMode = (mode: PanelMode): PanelTab | 'accent' => tabOfMode(mode) || 'accent'
