import { useEffect } from 'react'
import { useCameraControlsStore } from '#renderer/camera'
import { onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import { useDesktopPanelStore } from '../store/index.ts'

const setPaused = (isPaused: boolean) => {
  const camera = useCameraControlsStore.getState()
  if (useDesktopPanelStore.getState().isCameraRunning && camera.isPaused !== isPaused)
    camera.handleTogglePause()
}

const followCameraControls = () => {
  const { handleUpdateBaseline, handleNextCamera } = useCameraControlsStore.getState()
  return together(
    onRendererEvent('norvanta-pause-camera', () => setPaused(true)),
    onRendererEvent('norvanta-resume-camera', () => setPaused(false)),
    onRendererEvent('norvanta-update-camera-baseline', handleUpdateBaseline),
    onRendererEvent('norvanta-switch-camera', handleNextCamera),
  )
}

/** Changes the camera as people ask for it aloud. */
export const useCameraControls = (): void => useEffect(followCameraControls, [])
