import { DEFAULT_PANEL_MODE, isCreateMode, type PanelMode, type PanelTab, tabOfMode } from '#renderer/modes'
import type { TextTaskType } from '#shared/text-tasks'
import type { Slice } from './slice.ts'

/** What becomes of the next text, and the tab that tells about it. */
export interface PanelModes {
  /** The open tab; false while none is open. */
  activeTab: PanelTab | false
  panelMode: PanelMode
  /** The mode that wrote a text last, for which the tab "Create" stands. */
  writingMode: TextTaskType

  /** Opens a tab, or none. The mode follows, unless the composer finds out by itself what is meant. */
  setActiveTab(tab: PanelTab | false): void
  /** Chooses a mode, and opens its tab. */
  setPanelMode(mode: PanelMode): void
}

export const panelModes: Slice<PanelModes> = (set, get) => ({
  // Whoever opens the panel for the first time sees what can be said.
  activeTab: 'control',
  panelMode: DEFAULT_PANEL_MODE,
  writingMode: 'generate',

  setActiveTab(activeTab) {
    const { panelMode, writingMode } = get()
    const followsTab = activeTab !== false && panelMode !== 'auto'
    set({
      activeTab,
      ...(followsTab && { panelMode: activeTab === 'create' ? writingMode : activeTab }),
    })
  },
  setPanelMode: (panelMode) =>
    set({
      panelMode,
      activeTab: tabOfMode(panelMode) || get().activeTab,
      ...(isCreateMode(panelMode) && { writingMode: panelMode }),
    }),
})
