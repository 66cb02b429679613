import { useEffect } from 'react'
import { useCurrentDeviceStore } from '#renderer/controls'
import { useCurrentUserStore } from '#renderer/session'
import { EnableCameraControls } from '#shared/features'
import { useDesktopPanelStore } from '../store/index.ts'

/** Starts voice and camera as the device wants it, once each time the panel comes to another one. */
export const useDeviceAutoStart = (): void => {
  const deviceId = useCurrentDeviceStore((state) => state.id)
  // Before the account is there nobody knows whether it has the camera controls.
  const isUserKnown = useCurrentUserStore((state) => state.currentUser !== null)
  useEffect(() => {
    const { initializedDeviceId, setInitializedDeviceId, startVoice, startCamera } =
      useDesktopPanelStore.getState()
    const { device } = useCurrentDeviceStore.getState()
    if (!device || !deviceId || !isUserKnown || deviceId === initializedDeviceId) return
    if (device.isAutoListen) startVoice()
    const hasCamera = useCurrentUserStore.getState().isFeatureFlagEnabled(EnableCameraControls)
    if (hasCamera && device.expressionSettings?.isAutoStart) startCamera()
    setInitializedDeviceId(deviceId)
  }, [deviceId, isUserKnown])
}
