import { useNavigate } from 'react-router'
import { selectDeviceForSettings } from '#renderer/settings'

/** Opens the settings where they are about one device. */
export const useDeviceSettingsLink = () => {
  const navigate = useNavigate()
  return (deviceId: string): void => {
    selectDeviceForSettings(deviceId)
    void navigate('/settings', { state: { scrollToSection: 'device' } })
  }
}
