import type { Slice } from './slice.ts'

/** The ways besides writing in which people control a device from the panel. */
export interface PanelSenses {
  isVoiceRunning: boolean
  isCameraRunning: boolean
  /** Controls were pressed in the panel since it started. */
  isHotkeysOpen: boolean
  /** For this device voice and camera were started already, if it wants them. */
  initializedDeviceId: string | null

  toggleVoiceRunning(): void
  startVoice(): void
  setIsCameraRunning(isRunning: boolean): void
  toggleCameraRunning(): void
  startCamera(): void
  setIsHotkeysOpen(isOpen: boolean): void
  setInitializedDeviceId(deviceId: string | null): void
}

export const panelSenses: Slice<PanelSenses> = (set, get) => ({
  isVoiceRunning: false,
  isCameraRunning: false,
  isHotkeysOpen: false,
  initializedDeviceId: null,

  toggleVoiceRunning: () => set({ isVoiceRunning: !get().isVoiceRunning }),
  startVoice: () => set({ isVoiceRunning: true }),
  setIsCameraRunning: (isCameraRunning) => set({ isCameraRunning }),
  toggleCameraRunning: () => set({ isCameraRunning: !get().isCameraRunning }),
  startCamera: () => set({ isCameraRunning: true }),
  setIsHotkeysOpen: (isHotkeysOpen) => set({ isHotkeysOpen }),
  setInitializedDeviceId: (initializedDeviceId) => set({ initializedDeviceId }),
})
