import type { Slice } from './slice.ts'

/** What is ready on this computer, and what isn't possible now. */
export interface PanelConditions {
  /** Auto mode wanted the assistant, for which this computer has too little memory. */
  autoWorkflowUnavailable: boolean
  isKeyboardError: boolean
  keyboardErrorReason: 'worker' | 'permission' | null
  /** The model for texts was asked for, or is ready. */
  isPhiWarmed: boolean

  setAutoWorkflowUnavailable(isUnavailable: boolean): void
  setIsKeyboardError(isError: boolean): void
  setKeyboardErrorReason(reason: PanelConditions['keyboardErrorReason']): void
  setIsPhiWarmed(isWarmed: boolean): void
}

export const panelConditions: Slice<PanelConditions> = (set) => ({
  autoWorkflowUnavailable: false,
  isKeyboardError: false,
  keyboardErrorReason: null,
  isPhiWarmed: false,

  setAutoWorkflowUnavailable: (autoWorkflowUnavailable) => set({ autoWorkflowUnavailable }),
  setIsKeyboardError: (isKeyboardError) => set({ isKeyboardError }),
  setKeyboardErrorReason: (keyboardErrorReason) => set({ keyboardErrorReason }),
  setIsPhiWarmed: (isPhiWarmed) => set({ isPhiWarmed }),
})
