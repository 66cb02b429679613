import { useTranslation } from 'react-i18next'
import { displayNameOf, useDeviceStore } from '#renderer/controls'
import { Select } from '#renderer/design-system/kit'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { selectDeviceForSettings, useDeviceSettingsStore } from '#renderer/settings'
import type { SectionPart } from '../registry.ts'

/** Chooses the device whose settings are shown, once there are several. */
const DeviceChoice = () => {
  const { t } = useTranslation()
  const devices = useDeviceStore((state) => state.devices)
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  if (devices.length < 2) return null
  return (
    <SettingsGroup>
      <SettingsRow
        title={t('common:device.picker.title')}
        titleId="device-picker-label"
        description={t('common:device.picker.description')}
      >
        <Select
          aria-labelledby="device-picker-label"
          size="small"
          options={devices.map((device) => ({ value: device.id, label: displayNameOf(device) }))}
          value={selectedId}
          onChange={selectDeviceForSettings}
        />
      </SettingsRow>
    </SettingsGroup>
  )
}

export const deviceChoice: SectionPart = {
  section: 'device',
  searchKeys: ['common:device.picker.title', 'common:device.picker.description'],
  Component: DeviceChoice,
}
