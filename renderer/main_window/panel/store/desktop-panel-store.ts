import { create } from 'zustand'
import type { PanelMode } from '#renderer/modes'
import { type PanelConditions, panelConditions } from './conditions.ts'
import { type PanelDrafts, panelDrafts } from './drafts.ts'
import { type PanelModes, panelModes } from './modes.ts'
import { type PanelPlace, panelPlace } from './place.ts'
import { type PanelRecorder, panelRecorder } from './recorder.ts'
import { type PanelSenses, panelSenses } from './senses.ts'

interface DesktopPanelState
  extends PanelPlace,
    PanelModes,
    PanelDrafts,
    PanelSenses,
    PanelConditions,
    PanelRecorder {
  /** Brings up the open panel with its composer in this mode. */
  launchComposer(launch: { readonly mode: PanelMode }): void
}

/** What the panel shows and does. Every window has a store of its own. */
export const useDesktopPanelStore = create<DesktopPanelState>()((set, get) => ({
  ...panelPlace(set, get),
  ...panelModes(set, get),
  ...panelDrafts(set, get),
  ...panelSenses(set, get),
  ...panelConditions(set, get),
  ...panelRecorder(set, get),
  launchComposer({ mode }) {
    get().setPanelMode(mode)
    set({ isOpen: true })
  },
}))
