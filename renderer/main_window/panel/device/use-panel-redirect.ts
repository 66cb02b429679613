import { useDeviceStore } from '#renderer/controls'
import { useDesktopPanelStore } from '../store/index.ts'

/** The main process turns a new window on one of the panel's routes into the panel. */
const redirectToPanel = (deviceId: string, url: string, target?: string): void => {
  useDesktopPanelStore.getState().setHasLaunchedPanelWindow(true)
  useDeviceStore.getState().updateOutputDeviceId(deviceId)
  window.open(url, target)
}

/** Opens the panel for a device, from another window. */
export const usePanelRedirect = () => ({ redirectToPanel })
