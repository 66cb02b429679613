import { create } from 'zustand'

interface VoiceCommandsState {
  /** What is said or written is typed. Only some phrases are commands even then. */
  isDictationMode: boolean
  /** Phrases that work while voice is paused. */
  voicePausedCustomControls: ReadonlySet<string>
  updateDictationMode(isOn: boolean): void
  setVoicePausedCustomControls(phrases: ReadonlySet<string>): void
}

/** How this window takes what somebody says. */
export const useVoiceCommandsStore = create<VoiceCommandsState>()((set) => ({
  isDictationMode: false,
  voicePausedCustomControls: new Set(),
  updateDictationMode: (isDictationMode) => set({ isDictationMode }),
  setVoicePausedCustomControls: (voicePausedCustomControls) => set({ voicePausedCustomControls }),
}))
