import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls/devices'
import { editorRoute } from '#renderer/controls/profile-editor'
import { useAddProfile } from '#renderer/controls/profile-list'
import { ProfileSelector, useShownProfile } from '#renderer/controls/profile-selector'
import { isOnlyCopied } from '#renderer/controls/profiles'
import { EasyButton } from '#renderer/design-system/buttons'
import { useScrollToQueryParam } from '#renderer/design-system/hooks'

const Actions = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

interface DeviceProfileActionsProps {
  deviceId: string
  /** Stand after the one that changes the app controls. */
  additionalButtons?: ReactNode
}

/** What a device runs, to be chosen and changed. */
export const DeviceProfileActions = ({ deviceId, additionalButtons }: DeviceProfileActionsProps) => {
  const { t } = useTranslation()
  const { handleAdd } = useAddProfile()
  const device = useDeviceStore((state) => state.getLocalDevice(deviceId))
  const shown = useShownProfile(device)
  useScrollToQueryParam()
  if (!device) return null
  return (
    <>
      <ProfileSelector deviceId={deviceId} />
      <Actions>
        {shown && (
          <EasyButton
            id="edit-profile-button"
            startIcon="edit"
            // A ready-made one is everybody's: people change a copy of it.
            {...(isOnlyCopied(shown)
              ? { onClick: () => handleAdd(shown) }
              : { to: editorRoute(shown.id, shown.organizationId ?? '') })}
          >
            {t('common:profile.edit')}
          </EasyButton>
        )}
        {additionalButtons}
      </Actions>
    </>
  )
}
