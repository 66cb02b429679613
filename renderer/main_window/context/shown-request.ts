import { create } from 'zustand'
import { DEFAULT_PANEL_MODE, type PanelMode } from '#renderer/modes'

interface SubmittedPrompt {
  readonly mode: PanelMode
  readonly prompt: string
}

interface ShownRequest {
  /** The last request, which decides whose results are shown. */
  lastSubmittedPanelMode: SubmittedPrompt
  /** The past chat that the next request goes on with. */
  continueFromSession: { readonly id: string; readonly title: string } | null
  /** The past chat that is shown. */
  hydratedHistorySessionId: string | null

  setLastSubmittedPanelMode(submitted: SubmittedPrompt): void
  setContinueFromSession(session: ShownRequest['continueFromSession']): void
  setHydratedHistorySessionId(id: string | null): void
  /** Notes what auto mode made of a text. */
  recordAutoAction(mode: PanelMode, prompt: string): void
}

/** Which request, and which conversation, this window is about. */
export const useShownRequestStore = create<ShownRequest>()((set) => ({
  lastSubmittedPanelMode: { mode: DEFAULT_PANEL_MODE, prompt: '' },
  continueFromSession: null,
  hydratedHistorySessionId: null,

  setLastSubmittedPanelMode: (lastSubmittedPanelMode) => set({ lastSubmittedPanelMode }),
  setContinueFromSession: (continueFromSession) => set({ continueFromSession }),
  setHydratedHistorySessionId: (hydratedHistorySessionId) => set({ hydratedHistorySessionId }),
  recordAutoAction: (mode, prompt) => set({ lastSubmittedPanelMode: { mode, prompt } }),
}))
