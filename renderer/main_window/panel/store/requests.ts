import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import { DEFAULT_PANEL_MODE, type PanelMode } from '../modes/index.ts'
import type { Slice } from './slice.ts'

interface SubmittedPrompt {
  readonly mode: PanelMode
  readonly prompt: string
}

interface ComposerDraft {
  readonly attachments: readonly PanelAttachment[]
  readonly selectedSkillIds: readonly string[]
  readonly selectedMcpServerIds: readonly string[]
}

/** What people write in the panel, with all that belongs to it, and what they asked for last. */
export interface PanelRequests {
  /** What stands in the composer. It waits here while the panel is collapsed. */
  composerText: string
  /** The text that was sent last, which stays in the composer; nothing once somebody has changed it. */
  sentText: string | null
  /** What is being written below a result. It waits here while another tab is open. */
  followUpText: string
  panelContext: PanelContextValue | null
  composerDraft: ComposerDraft
  /** Decides whose results are shown. */
  lastSubmittedPanelMode: SubmittedPrompt
  /** The past chat that the next request goes on with. */
  continueFromSession: { readonly id: string; readonly title: string } | null
  /** The past chat that is shown. */
  hydratedHistorySessionId: string | null

  setComposerText(text: string): void
  setSentText(text: string | null): void
  setFollowUpText(text: string): void
  setPanelContext(context: PanelContextValue | null): void
  setComposerDraft(draft: ComposerDraft): void
  setLastSubmittedPanelMode(submitted: SubmittedPrompt): void
  setContinueFromSession(session: PanelRequests['continueFromSession']): void
  setHydratedHistorySessionId(id: string | null): void
  /** Notes what auto mode made of a text. */
  recordAutoAction(mode: PanelMode, prompt: string): void
}

export const panelRequests: Slice<PanelRequests> = (set) => ({
  composerText: '',
  sentText: null,
  followUpText: '',
  panelContext: null,
  composerDraft: { attachments: [], selectedSkillIds: [], selectedMcpServerIds: [] },
  lastSubmittedPanelMode: { mode: DEFAULT_PANEL_MODE, prompt: '' },
  continueFromSession: null,
  hydratedHistorySessionId: null,

  setComposerText: (composerText) => set({ composerText }),
  setSentText: (sentText) => set({ sentText }),
  setFollowUpText: (followUpText) => set({ followUpText }),
  setPanelContext: (panelContext) => set({ panelContext }),
  setComposerDraft: (composerDraft) => set({ composerDraft }),
  setLastSubmittedPanelMode: (lastSubmittedPanelMode) => set({ lastSubmittedPanelMode }),
  setContinueFromSession: (continueFromSession) => set({ continueFromSession }),
  setHydratedHistorySessionId: (hydratedHistorySessionId) => set({ hydratedHistorySessionId }),
  recordAutoAction: (mode, prompt) => set({ lastSubmittedPanelMode: { mode, prompt } }),
})
