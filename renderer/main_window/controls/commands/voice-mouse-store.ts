import { create } from 'zustand'
import { useCurrentUserStore } from '#renderer/session'
import { readSpokenChoice } from '#shared/localization'

interface VoiceMouseState {
  /** Things on the screen are numbered, and the next number that is said picks one. */
  isVoiceMouseMode: boolean
  setIsVoiceMouseMode(isOn: boolean): void
}

export const useVoiceMouseStore = create<VoiceMouseState>()((set) => ({
  isVoiceMouseMode: false,
  setIsVoiceMouseMode: (isVoiceMouseMode) => set({ isVoiceMouseMode }),
}))

/** Returns the number that this text names while things are numbered, and null for anything else. */
export const numberedChoice = (text: string): number | null => {
  if (!useVoiceMouseStore.getState().isVoiceMouseMode) return null
  const locale = useCurrentUserStore.getState().userLocalePreferences?.defaultVoiceLocale
  return readSpokenChoice(text, locale)
}
