import { findChosenDevice } from '#renderer/media-devices'
import { readCopy, writeCopy } from '#renderer/session'
import { PREFERRED_CAMERA } from '#shared/session'

type Camera = Pick<MediaDeviceInfo, 'deviceId' | 'label'>

const isCamera = (copy: unknown): copy is Camera =>
  typeof copy === 'object' && copy !== null && 'deviceId' in copy && 'label' in copy

/** The camera that the person chose last, if it is there. */
export const preferredCamera = (cameras: readonly MediaDeviceInfo[]): MediaDeviceInfo | undefined => {
  const chosen = readCopy(PREFERRED_CAMERA)
  return isCamera(chosen) ? findChosenDevice(cameras, chosen) : undefined
}

export const rememberCamera = ({ deviceId, label }: Camera): void =>
  writeCopy(PREFERRED_CAMERA, { deviceId, label })
