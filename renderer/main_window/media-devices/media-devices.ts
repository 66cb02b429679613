import { invokeFromRenderer } from '#renderer/messaging'

export type PermissionState = 'loading' | 'approved' | 'denied'

const uses = {
  microphone: { kind: 'audioinput', wanted: { audio: true } },
  camera: { kind: 'videoinput', wanted: { video: true } },
} as const

type Device = keyof typeof uses

/** Whether we may listen or look; the system asks the person where that is open. */
export const askForDevice = async (device: Device): Promise<PermissionState> => {
  const isAllowed = await invokeFromRenderer('computer-allows-device', device).catch(() => true)
  if (!isAllowed) return 'denied'
  const { state } = await navigator.permissions.query({ name: device as PermissionName })
  if (state !== 'prompt') return state === 'granted' ? 'approved' : 'denied'
  try {
    const stream = await navigator.mediaDevices.getUserMedia(uses[device].wanted)
    for (const track of stream.getTracks()) track.stop()
    return 'approved'
  } catch (error) {
    // Without a device there is nothing to allow yet.
    return error instanceof DOMException && error.name === 'NotAllowedError' ? 'denied' : 'approved'
  }
}

/** Finds a device again that the person chose: its id may change, its name stays. */
export const findChosenDevice = (
  devices: readonly MediaDeviceInfo[],
  { deviceId, label }: { readonly deviceId?: string | null; readonly label?: string | null },
): MediaDeviceInfo | undefined =>
  devices.find((device) => device.deviceId === deviceId) ??
  devices.find((device) => label && device.label === label)

export const findDevices = async (device: Device): Promise<MediaDeviceInfo[]> => {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? []
  // Without a permission there is one without a name, which nobody could choose.
  return devices.filter(({ kind, deviceId }) => kind === uses[device].kind && deviceId)
}
