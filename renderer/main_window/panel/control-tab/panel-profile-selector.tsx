import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useDeviceStore } from '#renderer/controls'
import { editorRoute } from '#renderer/controls/profile-editor'
import { ProfileSelector, useShownProfile } from '#renderer/controls/profile-selector'
import { sendFromRenderer } from '#renderer/messaging'
import { PANEL_PROFILE_SELECTOR_ID } from '#renderer/navigation'
import type { UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { Tool } from './tool.tsx'

/** The main window saves the choice, and keeps automatic switching from taking it back. */
const choose = (deviceId: string, profile: UserDeviceProfile) =>
  sendFromRenderer('controls-choose-profile', { deviceId, profile })

/** What the controlled device runs, to be changed for something else. */
export const PanelProfileSelector = () => {
  const { t } = useTranslation()
  const { deviceId } = useParams()
  const label = t('common:profileOptions.current')
  return (
    <div id={PANEL_PROFILE_SELECTOR_ID}>
      {deviceId && (
        <ProfileSelector
          deviceId={deviceId}
          inputLabel={undefined}
          aria-label={label}
          placeholder={label}
          onProfileSelect={choose}
        />
      )}
    </div>
  )
}

/** Leads to the page on which the commands are changed. */
export const ProfileEditButton = () => {
  const { t } = useTranslation()
  const { deviceId = null } = useParams()
  const profile = useShownProfile(useDeviceStore((state) => state.getLocalDevice(deviceId)))
  if (!profile?.id) return null
  const path = profile.isPublic
    ? `/public-profiles/preview/${encodeURIComponent(profile.id)}`
    : editorRoute(profile.id, profile.organizationId ?? '')
  return <Tool icon="edit" label={t('common:profile.edit')} onClick={() => publish('navigateTo', { path })} />
}
