import type { HelpSearchResult } from '#shared/help-articles'
import type { Slice } from './slice.ts'

/** What is ready on this computer, and what isn't possible now. */
export interface PanelConditions {
  /** Auto mode wanted the assistant, for which this computer has too little memory. */
  autoWorkflowUnavailable: boolean
  /** What the help center says to a question that the assistant couldn't be asked. */
  helpAnswer: HelpSearchResult | null
  isKeyboardError: boolean
  keyboardErrorReason: 'worker' | 'permission' | null
  /** The model for texts was asked for, or is ready. */
  isPhiWarmed: boolean

  setAutoWorkflowUnavailable(isUnavailable: boolean): void
  setHelpAnswer(answer: HelpSearchResult | null): void
  setIsKeyboardError(isError: boolean): void
  setKeyboardErrorReason(reason: PanelConditions['keyboardErrorReason']): void
  setIsPhiWarmed(isWarmed: boolean): void
}

export const panelConditions: Slice<PanelConditions> = (set) => ({
  autoWorkflowUnavailable: false,
  helpAnswer: null,
  isKeyboardError: false,
  keyboardErrorReason: null,
  isPhiWarmed: false,

  setAutoWorkflowUnavailable: (autoWorkflowUnavailable) => set({ autoWorkflowUnavailable }),
  setHelpAnswer: (helpAnswer) => set({ helpAnswer }),
  setIsKeyboardError: (isKeyboardError) => set({ isKeyboardError }),
  setKeyboardErrorReason: (keyboardErrorReason) => set({ keyboardErrorReason }),
  setIsPhiWarmed: (isPhiWarmed) => set({ isPhiWarmed }),
})
