import { onRendererEvent } from '#renderer/messaging'
import { switchFeature, useFeatureSwitch } from '#renderer/settings'
import { EnableCameraControls } from '#shared/features'

/** Turns the camera controls on for the account. Answers whether they are on then. */
export const enableCameraControls = (): Promise<boolean> => switchFeature(EnableCameraControls, true)

export const useCameraControlsEnabled = () => useFeatureSwitch(EnableCameraControls)

/** Turns the camera controls on when the panel asks for it. The result ends it. */
export const followCameraSwitch = (): (() => void) =>
  onRendererEvent('panel-enable-camera-controls', () => void enableCameraControls())
