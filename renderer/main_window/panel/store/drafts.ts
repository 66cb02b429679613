import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import type { Slice } from './slice.ts'

interface ComposerDraft {
  readonly attachments: readonly PanelAttachment[]
  readonly selectedSkillIds: readonly string[]
  readonly selectedMcpServerIds: readonly string[]
}

/** What people write in the panel, with all that belongs to it. */
export interface PanelDrafts {
  /** The composer's text. It waits here while the panel is collapsed. */
  composerText: string
  /** The text that was sent last, which stays in the composer; nothing once somebody has changed it. */
  sentText: string | null
  /** The text below a result. It waits here while another tab is open. */
  followUpText: string
  panelContext: PanelContextValue | null
  composerDraft: ComposerDraft

  setComposerText(text: string): void
  setSentText(text: string | null): void
  setFollowUpText(text: string): void
  setPanelContext(context: PanelContextValue | null): void
  setComposerDraft(draft: ComposerDraft): void
}

export const panelDrafts: Slice<PanelDrafts> = (set) => ({
  composerText: '',
  sentText: null,
  followUpText: '',
  panelContext: null,
  composerDraft: { attachments: [], selectedSkillIds: [], selectedMcpServerIds: [] },

  setComposerText: (composerText) => set({ composerText }),
  setSentText: (sentText) => set({ sentText }),
  setFollowUpText: (followUpText) => set({ followUpText }),
  setPanelContext: (panelContext) => set({ panelContext }),
  setComposerDraft: (composerDraft) => set({ composerDraft }),
})
