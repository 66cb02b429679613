import { useTranslation } from 'react-i18next'
import { EditableTextSettingsRow } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { SettingsSubject, SettingWidgetProps } from '../registry.ts'

/** People's own name for a device. Without one it is called as it came. */
const DeviceName = ({ definition, value, onChange }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const given = useDeviceSettingsStore((state) => state.draft?.device.name) ?? t('common:device.title')
  const name = (value ?? null) as string | null
  const change = (text: string, isFinal: boolean) => {
    if (!isFinal) return onChange(text, false)
    const isOwn = text.trim() !== '' && text !== given
    // Whoever only looked into the field has changed nothing.
    onChange(isOwn ? text.trim() : name === null ? value : null, true)
  }
  return <EditableTextSettingsRow definition={definition} value={name ?? given} onChange={change} />
}

export const deviceName: SettingsSubject = {
  settings: [
    {
      id: 'deviceName',
      section: 'device',
      store: 'device',
      path: 'nameOverride',
      labelKey: 'common:device.name',
    },
  ],
  widgets: { deviceName: DeviceName },
}
