import { type ReactNode, useEffect } from 'react'
import { onFace, useCameraControlsStore } from './camera-controls-store.ts'
import { deviceRef } from './device-ref.ts'
import { baselineFaceRef } from './face-watch.ts'
import { useCameraRecording } from './use-camera-recording.ts'

/** Ctrl, or Cmd on a Mac, with Shift and D. */
const isRecordingShortcut = ({ key, ctrlKey, metaKey, shiftKey, altKey, repeat }: KeyboardEvent): boolean =>
  key.toLowerCase() === 'd' && ctrlKey !== metaKey && shiftKey && !altKey && !repeat

/** Around a window whose camera can be started. */
export const CameraControlsProvider = ({ children }: { children: ReactNode }) => {
  const { isRecordingFacesRef, toggleRecording, recordedFacesRef } = useCameraRecording(
    deviceRef,
    baselineFaceRef,
  )
  useEffect(
    () =>
      onFace((face) => {
        if (isRecordingFacesRef.current) recordedFacesRef.current.push(face)
      }),
    [isRecordingFacesRef, recordedFacesRef],
  )
  useEffect(() => {
    const follow = (event: KeyboardEvent) => {
      if (!isRecordingShortcut(event)) return
      event.preventDefault()
      // Without a picture there is nothing to write down.
      if (useCameraControlsStore.getState().isReady || isRecordingFacesRef.current) toggleRecording()
    }
    window.addEventListener('keydown', follow)
    return () => window.removeEventListener('keydown', follow)
  }, [toggleRecording, isRecordingFacesRef])
  return children
}
