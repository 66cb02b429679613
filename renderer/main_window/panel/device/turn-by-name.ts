import { displayNameOf, useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import { panelRoute } from '#renderer/navigation'
import { isRemoteDevice } from './use-is-remote-device.ts'

/**
 * The devices to which somebody can turn who controls another one than this computer. Nothing on this computer could be
 * pressed by them otherwise.
 */
const choices = () => {
  const { id } = useCurrentDeviceStore.getState()
  return isRemoteDevice()
    ? useDeviceStore.getState().connectedDevices.filter((device) => device.id !== id)
    : []
}

export const otherDeviceNames = (): string[] => choices().map(displayNameOf)

/** Has the panel control the device that is called so; false when there is none. */
export const turnToDevice = (isCalled: (name: string) => boolean): boolean => {
  const chosen = choices().find((device) => isCalled(displayNameOf(device)))
  if (chosen) location.replace(`#${panelRoute(chosen.id)}`)
  return chosen !== undefined
}
