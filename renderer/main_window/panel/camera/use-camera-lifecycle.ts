import { useEffect } from 'react'
import { deviceRef, useCameraControlsStore } from '#renderer/camera'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { publish } from '#shared/events'
import { sharedPromise, together } from '#shared/lib'
import { i18n } from '#shared/localization'

const camera = () => useCameraControlsStore.getState()
const message = (key: string) => ({ message: i18n.t(`common:camera.${key}`) })

/** Tells people what they can't see while they look elsewhere. */
const announceStates = () =>
  useCameraControlsStore.subscribe((now, before) => {
    if (now.videoInputDevices !== before.videoInputDevices)
      now.setAvailableCameraCount(now.videoInputDevices.length)
    if (!now.isReady) return
    if (now.isPaused !== before.isPaused)
      publish('alertSuccess', message(now.isPaused ? 'controls.paused' : 'controls.resumed'))
    if (now.isReady === before.isReady && now.isFaceDetected === before.isFaceDetected) return
    if (now.isFaceDetected) publish('alertSuccess', message('detected.face'))
    else publish('alertError', message('detected.noFace'))
  })

/** Nobody tells when the person allows it in the system's settings, or when another program gives it back. */
const LOOK_AGAIN_MS = 5000

/** Cameras come and go. One that was missing is taken up. */
const followCameras = () => {
  const takeUp = sharedPromise(async () => {
    const { id, currentProfile } = useCurrentDeviceStore.getState()
    if (camera().failure) await camera().handleStartCamera(id, currentProfile)
  })
  const follow = async () => {
    await camera().updateDeviceList()
    await takeUp()
  }
  const changed = () => void follow()
  const timer = setInterval(() => camera().failure && changed(), LOOK_AGAIN_MS)
  navigator.mediaDevices?.addEventListener('devicechange', changed)
  return () => {
    clearInterval(timer)
    navigator.mediaDevices?.removeEventListener('devicechange', changed)
  }
}

/** Runs for as long as it is mounted: the camera is open then, and at no other time. */
export const useCameraLifecycle = (): void => {
  const { id: deviceId, device } = useCurrentDeviceStore()
  const hasProfile = useCurrentDeviceStore((state) => state.currentProfile !== null)
  const virtualDeviceId = useDeviceStore((state) => state.virtualDeviceId)
  const permission = useCameraControlsStore((state) => state.checkVideoPermissions)

  useEffect(() => {
    const end = together(announceStates(), followCameras())
    void camera().requestVideoPermission()
    return () => {
      end()
      // Whoever starts it the next time wants it to work.
      if (camera().isPaused) camera().handleTogglePause()
    }
  }, [])

  useEffect(() => {
    if (permission !== 'denied') return
    const timer = setInterval(() => void camera().requestVideoPermission(), LOOK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [permission])

  useEffect(() => {
    deviceRef.current = device
  }, [device])

  useEffect(() => {
    const bound = useCurrentDeviceStore.getState()
    if (permission !== 'approved' || !deviceId || !virtualDeviceId || !bound.device) return
    let isWanted = true
    camera().initialize(bound.device, virtualDeviceId)
    const start = async () => {
      await camera().updateDeviceList()
      await camera().tryPreferredCamera()
      // Without a profile nobody looks for a face, so the camera starts anew when there is one.
      if (isWanted) await camera().handleStartCamera(deviceId, hasProfile ? bound.currentProfile : null)
    }
    void start()
    return () => {
      isWanted = false
      camera().clearCameraControls()
    }
  }, [permission, deviceId, virtualDeviceId, hasProfile])
}
