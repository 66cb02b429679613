import { create } from 'zustand'

interface VoiceMouseState {
  /** Things on the screen are numbered, and the next number that is said picks one. */
  isVoiceMouseMode: boolean
  setIsVoiceMouseMode(isOn: boolean): void
}

export const useVoiceMouseStore = create<VoiceMouseState>()((set) => ({
  isVoiceMouseMode: false,
  setIsVoiceMouseMode: (isVoiceMouseMode) => set({ isVoiceMouseMode }),
}))
