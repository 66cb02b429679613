import { create } from 'zustand'
import { useDeviceStore } from './device-store.ts'

interface PanelWindow {
  /** Whether this window has opened the panel already. */
  hasLaunchedPanelWindow: boolean
}

export const usePanelWindowStore = create<PanelWindow>()(() => ({ hasLaunchedPanelWindow: false }))

/** The main process turns a new window on one of the panel's routes into the panel. */
const redirectToPanel = (deviceId: string, url: string, target?: string): void => {
  usePanelWindowStore.setState({ hasLaunchedPanelWindow: true })
  useDeviceStore.getState().updateOutputDeviceId(deviceId)
  window.open(url, target)
}

/** Opens the panel for a device, from another window. */
export const usePanelRedirect = () => ({ redirectToPanel })
