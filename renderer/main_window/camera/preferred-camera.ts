import { readCopy, writeCopy } from '#renderer/session'
import { PREFERRED_CAMERA } from '#shared/session'

type Camera = Pick<MediaDeviceInfo, 'deviceId' | 'label'>

const isCamera = (copy: unknown): copy is Camera =>
  typeof copy === 'object' && copy !== null && 'deviceId' in copy && 'label' in copy

/** The camera that the person chose last, if it is there. Its id may change, its name stays. */
export const preferredAmong = (cameras: readonly MediaDeviceInfo[]): MediaDeviceInfo | undefined => {
  const chosen = readCopy(PREFERRED_CAMERA)
  if (!isCamera(chosen)) return undefined
  return (
    cameras.find(({ deviceId }) => deviceId === chosen.deviceId) ??
    cameras.find(({ label }) => label !== '' && label === chosen.label)
  )
}

export const rememberCamera = ({ deviceId, label }: Camera): void =>
  writeCopy(PREFERRED_CAMERA, { deviceId, label })
