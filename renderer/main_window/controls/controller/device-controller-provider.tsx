import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { useCommandHandlers } from '#renderer/controls/commands'
import { selectOwnComputer, useDeviceStore } from '#renderer/controls/devices'
import { useProfileSwitching } from '#renderer/controls/profile-switching'
import { SplashScreen, TitleBar } from '#renderer/design-system'
import { sendFromRenderer } from '#renderer/messaging'
import { useSignout } from '#renderer/session'
import { useStartupStatus } from './startup-status.ts'

/** Tells the main process which device this computer is; true once there is nothing left to tell. */
const useAnnouncedDevice = (): boolean => {
  const device = useDeviceStore(selectOwnComputer)
  const token = useDeviceStore((state) => state.virtualDeviceToken)
  const isInitialized = useDeviceStore((state) => state.isInitialized)
  const [isAnnounced, setIsAnnounced] = useState(false)

  useEffect(() => {
    if (device) sendFromRenderer('devices-virtual-device', device)
  }, [device])
  useEffect(() => {
    if (token) sendFromRenderer('devices-virtual-device-token', token)
  }, [token])
  useEffect(() => setIsAnnounced(isInitialized), [isInitialized])

  return isAnnounced
}

interface DeviceControllerProviderProps {
  children: ReactNode
  /** Offers the way out when this computer's device can't be had. */
  allowSignOut?: boolean
}

/** Shows a window's content once commands can be carried out on this computer. */
export const DeviceControllerProvider = ({
  children,
  allowSignOut = false,
}: DeviceControllerProviderProps) => {
  const { t } = useTranslation()
  const [query] = useSearchParams()
  const { clearAndReload } = useSignout()
  const isAnnounced = useAnnouncedDevice()
  const status = useStartupStatus({ isLoading: !isAnnounced, canSignOut: allowSignOut })

  useCommandHandlers()
  useProfileSwitching()

  if (status === 'ready' || query.get('noControls') === 'true') return children
  return (
    <>
      <TitleBar />
      {status === 'failed' ? (
        <SplashScreen text={t('common:login.error')} onSignOut={clearAndReload} />
      ) : (
        <SplashScreen text={t('common:profile.loading')} refreshButton />
      )}
    </>
  )
}
