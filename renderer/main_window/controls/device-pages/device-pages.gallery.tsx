import { useEffect } from 'react'
import { DeviceControlButton } from '#renderer/controls/device-control'
import { useDeviceStore } from '#renderer/controls/devices'
import { sampleDevice, useSampleTexts } from '#renderer/testing'
import { DeviceItem } from './device-item.tsx'

/** An account with this computer, a game that is there and one that is away. */
const useAccount = () => {
  const { name, status } = useSampleTexts()
  useEffect(() => {
    const device = { id: 'game', name, deviceType: { id: 'game', supportsXboxControllerOutput: true } }
    const devices = [
      sampleDevice('own', { device: { id: 'own', name: status } }),
      sampleDevice('game', { device, isConnected: true }),
      sampleDevice('away', { device }),
    ]
    useDeviceStore.setState({ devices, virtualDeviceId: 'own', outputDeviceId: null })
  }, [name, status])
  return useDeviceStore((state) => state.devices)
}

export const OfAccount = () =>
  useAccount().map((device, index) => <DeviceItem key={device.id} device={device} index={index} />)

export const ToControl = () => {
  useAccount()
  return (
    <>
      <DeviceControlButton variant="innerContent" deviceId="game" isConnected />
      <DeviceControlButton variant="banner" deviceId="game" isConnected />
    </>
  )
}
