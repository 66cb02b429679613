import { type ReactNode, useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls'
import { onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'

const followPanel = () => {
  const { updateOutputDeviceId } = useDeviceStore.getState()
  return together(
    onRendererEvent('panel-device-switched', updateOutputDeviceId),
    onRendererEvent('panel-running-states', ({ deviceId, ...states }) => {
      const { getLocalDevice, updateLocalDevice } = useDeviceStore.getState()
      const device = getLocalDevice(deviceId)
      if (device) updateLocalDevice({ ...device, ...states })
    }),
  )
}

/** Keeps a window in step with what the panel controls. */
export const DesktopPanelProvider = ({ children }: { children: ReactNode }) => {
  useEffect(followPanel, [])
  return children
}
