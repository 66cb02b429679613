import { useParams } from 'react-router'
import { useDeviceStore } from '#renderer/controls'

/** Whether commands reach the device of the panel's route. This computer always can be reached. */
export const useIsDeviceConnected = (): boolean => {
  const { deviceId = null } = useParams()
  return useDeviceStore(
    ({ virtualDeviceId, getLocalDevice }) =>
      deviceId === virtualDeviceId || getLocalDevice(deviceId)?.isConnected === true,
  )
}
