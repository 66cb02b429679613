import type { Slice } from './slice.ts'

/** Whether the tab "Automate" is for showing Norvanta something. */
export interface PanelRecorder {
  isRecordMode: boolean
  /** Somebody wants to read the tips first. */
  isRecordCoachRequested: boolean

  setRecordMode(isOn: boolean): void
  requestRecordCoach(): void
  clearRecordCoachRequest(): void
}

export const panelRecorder: Slice<PanelRecorder> = (set) => ({
  isRecordMode: false,
  isRecordCoachRequested: false,

  setRecordMode: (isRecordMode) => set({ isRecordMode }),
  requestRecordCoach: () => set({ isRecordCoachRequested: true }),
  clearRecordCoachRequest: () => set({ isRecordCoachRequested: false }),
})
