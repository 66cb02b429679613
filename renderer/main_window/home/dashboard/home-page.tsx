import { Navigate } from 'react-router'
import { useDeviceStore } from '#renderer/controls'
import { RemoteLinkStatus, useHubAbsence } from '#renderer/controls/hub-status'
import { ToolbarPage } from '#renderer/design-system/page'
import { selectIsNewcomer, useCurrentUserStore } from '#renderer/session'
import { UrgentNotifications } from '../notifications/urgent-notifications.tsx'
import { ConfigureControlsSection } from './configure-controls-section.tsx'
import { ConnectAndLearnSection } from './connect-and-learn-section.tsx'
import { HomeHeader } from './home-header.tsx'
import { HomeLaunchSections } from './launch-sections.tsx'
import { useProfileRepair } from './use-profile-repair.ts'

/** Where people begin: the device that they work with, and everything that the panel can do there. */
export const HomePage = () => {
  const isUserKnown = useCurrentUserStore((state) => state.currentUser !== null)
  const isNewcomer = useCurrentUserStore(selectIsNewcomer)
  const isRemoteControlDisabled = useCurrentUserStore((state) => state.restrictions?.isRemoteControlDisabled)
  const localId = useDeviceStore((state) => state.virtualDeviceId)
  const outputId = useDeviceStore((state) => state.outputDeviceId)
  const isHubMissing = useHubAbsence((state) => state.isLong)
  useProfileRepair()
  if (isNewcomer) return <Navigate to="/introduction" replace />
  if (!localId || !isUserKnown) return null

  const isRemote = outputId !== null && outputId !== localId
  return (
    <ToolbarPage>
      <UrgentNotifications />
      <HomeHeader isRemote={isRemote} />
      {isHubMissing && !isRemoteControlDisabled && <RemoteLinkStatus />}
      <HomeLaunchSections isRemote={isRemote} />
      <ConfigureControlsSection />
      <ConnectAndLearnSection />
    </ToolbarPage>
  )
}
