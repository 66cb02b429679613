import { ProfileSelector } from '#renderer/controls/profile-selector'
import { SettingsGroup } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SectionPart } from '../registry.ts'

/** The app controls that the chosen device runs. */
const CurrentProfile = () => {
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  if (!selectedId) return null
  return (
    <SettingsGroup>
      <ProfileSelector deviceId={selectedId} />
    </SettingsGroup>
  )
}

export const currentProfile: SectionPart = {
  section: 'device',
  searchKeys: ['common:profileOptions.current', 'common:profile.title'],
  Component: CurrentProfile,
}
