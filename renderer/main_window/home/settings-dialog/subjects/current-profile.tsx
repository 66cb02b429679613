import { styled } from 'styled-components'
import { ProfileSelector } from '#renderer/controls/profile-selector'
import { SettingsGroup } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SectionPart } from '../registry.ts'

const Group = styled(SettingsGroup)`
  padding: 0.625rem 0.75rem 0.75rem;
`

/** The app controls that the chosen device runs. */
const CurrentProfile = () => {
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  if (!selectedId) return null
  return (
    <Group>
      <ProfileSelector deviceId={selectedId} />
    </Group>
  )
}

export const currentProfile: SectionPart = {
  section: 'device',
  searchKeys: ['common:profileOptions.current', 'common:profile.title'],
  Component: CurrentProfile,
}
