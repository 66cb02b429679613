/** What the camera sees of a person, as commands. */
export { CameraControlsProvider } from './camera-controls-provider.tsx'
export { useCameraControlsStore } from './camera-controls-store.ts'
export { deviceRef } from './device-ref.ts'
export { enableCameraControls, followCameraSwitch, useCameraControlsEnabled } from './follow-camera-switch.ts'
