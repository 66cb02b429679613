import { type RefObject, useCallback, useEffect, useRef } from 'react'
import type { UserDevice } from '#shared/devices'
import { publish } from '#shared/events'
import type { DetectedFace } from '#shared/face'
import { i18n } from '#shared/localization'

const LONGEST_MS = 5000

const tell = (key: string) => publish('alertSuccess', { message: i18n.t(`common:camera.controls.${key}`) })

/** Offers the person the record as a file. */
const download = (name: string, record: object) => {
  const url = URL.createObjectURL(new Blob([JSON.stringify(record)], { type: 'text/json;charset=utf-8' }))
  const link = document.createElement('a')
  link.href = url
  link.download = name
  link.click()
  // The browser reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(url), LONGEST_MS)
}

/** Writes down for a few seconds what the detector sees, for those who tune the detection. */
export const useCameraRecording = (
  device: RefObject<UserDevice | undefined>,
  baseline: RefObject<DetectedFace | undefined>,
) => {
  const isRecordingFacesRef = useRef(false)
  const recordedFacesRef = useRef<DetectedFace[]>([])
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const stop = useCallback(() => {
    clearTimeout(timer.current)
    if (!isRecordingFacesRef.current) return
    tell('downloadData')
    download('expressionData.json', {
      faces: recordedFacesRef.current,
      baseline: baseline.current,
      settings: device.current?.expressionSettings,
      profile: device.current?.currentProfile,
    })
    recordedFacesRef.current = []
    isRecordingFacesRef.current = false
  }, [device, baseline])

  const toggleRecording = useCallback(() => {
    if (isRecordingFacesRef.current) return stop()
    tell('startData')
    recordedFacesRef.current = []
    timer.current = setTimeout(stop, LONGEST_MS)
    isRecordingFacesRef.current = true
  }, [stop])

  useEffect(() => () => clearTimeout(timer.current), [])
  return { isRecordingFacesRef, toggleRecording, recordedFacesRef }
}
