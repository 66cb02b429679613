import { useEffect } from 'react'
import { create } from 'zustand'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { RecorderStatus } from '#shared/recorder'

interface RecorderState {
  status: RecorderStatus
  setStatus(status: RecorderStatus): void
  refresh(): Promise<void>
}

/** What the main process says of the recording that goes on. */
export const useRecorderStore = create<RecorderState>()((set) => ({
  status: { isRecording: false },
  setStatus: (status) => set({ status }),
  async refresh() {
    const status = await invokeFromRenderer('recorder-status').catch(() => null)
    if (status) set({ status })
  },
}))

export const useIsRecording = (): boolean => useRecorderStore(({ status }) => status.isRecording)

/** Takes what the main process tells from now on. */
export const useRecorderSync = (): void =>
  useEffect(() => onRendererEvent('recorder-status-changed', useRecorderStore.getState().setStatus), [])
