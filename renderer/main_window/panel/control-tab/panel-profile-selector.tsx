import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useDeviceStore } from '#renderer/controls'
import { ProfileSelector, useShownProfile } from '#renderer/controls/profile-selector'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import { sendFromRenderer } from '#renderer/messaging'
import { PANEL_PROFILE_SELECTOR_ID } from '#renderer/navigation'
import type { UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'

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
  const page = profile.isPublic ? '/public-profiles/preview' : '/profiles/edit'
  const path = `${page}/${encodeURIComponent(profile.id)}`
  const label = t('common:profile.edit')
  return (
    <Tooltip text={label} placement="top">
      <FooterButton $borderless aria-label={label} onClick={() => publish('navigateTo', { path })}>
        <Icon name="edit" size={1.125} />
      </FooterButton>
    </Tooltip>
  )
}
