import { LocalDeviceControlIds as ids } from './built-in-controls.ts'

const cameraControls: readonly string[] = [
  ids.NorvantaPauseCamera,
  ids.NorvantaResumeCamera,
  ids.NorvantaUpdateCameraBaseline,
  ids.NorvantaSwitchCamera,
]

/** Whether a control is about the camera, which not every account uses. */
export const isCameraControl = ({ id }: { readonly id: string }): boolean => cameraControls.includes(id)
