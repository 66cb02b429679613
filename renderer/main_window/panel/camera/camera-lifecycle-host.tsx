import { useEffect } from 'react'
import { useCameraControlsStore } from '#renderer/camera'
import { useCurrentUserStore } from '#renderer/session'
import { EnableCameraControls } from '#shared/features'
import { useDesktopPanelStore } from '../store/index.ts'
import { keepCameraControls } from '../ways-back/index.ts'
import { useCameraLifecycle } from './use-camera-lifecycle.ts'

const RunningCamera = () => {
  useCameraLifecycle()
  return null
}

/** Looks while the camera is switched on. Nobody sees the element that carries the picture. */
export const CameraLifecycleHost = () => {
  const isRunning = useDesktopPanelStore((state) => state.isCameraRunning)
  const setVideoElement = useCameraControlsStore((state) => state.setVideoElement)
  // Until the account is loaded nobody knows.
  const isAllowed = useCurrentUserStore(
    ({ currentUser, isFeatureFlagEnabled }) => !currentUser || isFeatureFlagEnabled(EnableCameraControls),
  )
  useEffect(() => {
    if (isRunning && !isAllowed && !keepCameraControls())
      useDesktopPanelStore.getState().setIsCameraRunning(false)
  }, [isRunning, isAllowed])
  return (
    <>
      <video ref={setVideoElement} hidden muted playsInline />
      {isRunning && isAllowed && <RunningCamera />}
    </>
  )
}
