import { create } from 'zustand'
import { invokeFromRenderer } from '#renderer/messaging'
import type { SkillDraft } from '#shared/extensions'

interface SkillGenerationState {
  /** Has a skill drafted from a session of the AI history. Gives the draft's id; null when none came of it. */
  start(sessionId: string): Promise<string | null>
  getDraft(draftId: string): Promise<SkillDraft | null>
  discard(draftId: string): Promise<void>
}

/** Skills that the model proposes. The main process keeps them until they are reviewed. */
export const useSkillGenerationStore = create<SkillGenerationState>()(() => ({
  start: async (sessionId) => (await invokeFromRenderer('skill-drafts-start', sessionId))?.draftId ?? null,
  getDraft: (draftId) => invokeFromRenderer('skill-drafts-get', draftId),
  discard: (draftId) => invokeFromRenderer('skill-drafts-discard', draftId),
}))
