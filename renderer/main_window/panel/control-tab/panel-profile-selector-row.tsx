import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls'
import { ProfileSelector, useShownProfile } from '#renderer/controls/profile-selector'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { VisuallyHidden } from '#renderer/design-system/type'
import { sendFromRenderer } from '#renderer/messaging'
import { PANEL_PROFILE_SELECTOR_ID } from '#renderer/navigation'
import type { UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'

/** The field's label stands above both, so that the button is beside the field itself. */
const Row = styled.div`
  display: flex;
  align-items: flex-end;
  gap: 0.5rem;

  & > :first-child {
    flex: 1;
    min-width: 0;
  }

  label {
    margin-bottom: 0.25rem;
    font-size: 0.8125rem;
  }

  & > * > div:has(> input) {
    min-height: 2.5rem;
    font-size: 0.875rem;
  }
`

/** The main window saves the choice, and keeps automatic switching from taking it back. */
const choose = (deviceId: string, profile: UserDeviceProfile) =>
  sendFromRenderer('controls-choose-profile', { deviceId, profile })

const edit = ({ id, isPublic }: UserDeviceProfile) =>
  publish('navigateTo', {
    path: `${isPublic ? '/public-profiles/preview' : '/profiles/edit'}/${encodeURIComponent(id ?? '')}`,
  })

/** What the controlled device runs, to be changed for something else or in itself. */
export const PanelProfileSelectorRow = () => {
  const { t } = useTranslation()
  const { deviceId = null } = useParams()
  const profile = useShownProfile(useDeviceStore((state) => state.getLocalDevice(deviceId)))
  if (!deviceId) return null
  return (
    <Row id={PANEL_PROFILE_SELECTOR_ID}>
      <ProfileSelector deviceId={deviceId} onProfileSelect={choose} />
      {profile?.id && (
        <FooterButton title={t('common:profile.edit')} onClick={() => edit(profile)}>
          <Icon name="edit" size={1.125} />
          <VisuallyHidden>{t('common:profile.edit')}</VisuallyHidden>
        </FooterButton>
      )}
    </Row>
  )
}
