import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'

const isRemote = (id: string | undefined, virtualDeviceId: string | null): boolean =>
  Boolean(id && virtualDeviceId && id !== virtualDeviceId)

/** Whether commands go to another device than this computer. */
export const isRemoteDevice = (): boolean =>
  isRemote(useCurrentDeviceStore.getState().id, useDeviceStore.getState().virtualDeviceId)

export const useIsRemoteDevice = (): boolean => {
  const id = useCurrentDeviceStore((state) => state.id)
  const virtualDeviceId = useDeviceStore((state) => state.virtualDeviceId)
  return isRemote(id, virtualDeviceId)
}
