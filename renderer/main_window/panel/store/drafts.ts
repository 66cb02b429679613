import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import type { Slice } from './slice.ts'

interface ComposerDraft {
  readonly attachments: readonly PanelAttachment[]
  readonly selectedSkillIds: readonly string[]
  readonly selectedMcpServerIds: readonly string[]
}

/** What somebody writes below a result. */
export interface FollowUp {
  readonly text: string
  /** The conversation to which it belongs, as this window shows it. */
  readonly thread: number
  /** Its session of the history; null when nothing of it was kept. */
  readonly sessionId: string | null
}

/** What people write in the panel, with all that belongs to it. */
export interface PanelDrafts {
  /** The composer's text. It waits here while the panel is collapsed. */
  composerText: string
  /** The text that was sent last, which stays in the composer; nothing once somebody has changed it. */
  sentText: string | null
  /** Texts below results. They wait here while another tab, or another conversation, is open. */
  followUps: readonly FollowUp[]
  panelContext: PanelContextValue | null
  composerDraft: ComposerDraft

  setComposerText(text: string): void
  setSentText(text: string | null): void
  setPanelContext(context: PanelContextValue | null): void
  setComposerDraft(draft: ComposerDraft): void
}

export const panelDrafts: Slice<PanelDrafts> = (set) => ({
  composerText: '',
  sentText: null,
  followUps: [],
  panelContext: null,
  composerDraft: { attachments: [], selectedSkillIds: [], selectedMcpServerIds: [] },

  setComposerText: (composerText) => set({ composerText }),
  setSentText: (sentText) => set({ sentText }),
  setPanelContext: (panelContext) => set({ panelContext }),
  setComposerDraft: (composerDraft) => set({ composerDraft }),
})
