import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls'
import { Button } from '#renderer/design-system/buttons'
import { DefinitionSettingsRow } from '#renderer/design-system/settings'
import { useDeviceSettingsStore } from '#renderer/settings'
import type { UserDevice } from '#shared/devices'
import type { SettingsSubject, SettingWidgetProps } from '../registry.ts'
import { SwitchWidget } from '../widgets.tsx'

/** Has the device look for newer firmware. */
const DeviceUpdateCheckSetting = ({ definition }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const id = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const check = async () => {
    const { showError, showSuccess } = useAlertsStore.getState()
    const { resultType, errors } = await useDeviceStore.getState().checkForUpdates(id ?? '')
    if (resultType === 'Ok') showSuccess(t('common:device.updates.check.processing'))
    else showError(errors.flat().join(', ') || t('common:device.error.updates'))
  }
  return (
    <DefinitionSettingsRow definition={definition}>
      <Button $size="small" $color="secondary" onClick={() => void check()}>
        {t('common:device.updates.check.title')}
      </Button>
    </DefinitionSettingsRow>
  )
}

/** Norvanta on a computer sees to its own updates. */
const hasFirmware = ({ device }: UserDevice): boolean =>
  !useDeviceStore.getState().isDesktopApp(device.deviceType?.id)

export const deviceUpdates: SettingsSubject = {
  settings: [
    {
      id: 'deviceAutoUpdate',
      section: 'device',
      subSection: 'deviceUpdates',
      store: 'device',
      path: 'isAutoUpdateEnabled',
      labelKey: 'common:device.updates.automatic',
      isFor: hasFirmware,
    },
    {
      id: 'deviceUpdateCheck',
      section: 'device',
      subSection: 'deviceUpdates',
      store: 'device',
      path: '',
      labelKey: 'common:device.updates.check.title',
      isFor: hasFirmware,
    },
  ],
  widgets: { deviceAutoUpdate: SwitchWidget, deviceUpdateCheck: DeviceUpdateCheckSetting },
  subSections: {
    deviceUpdates: {
      labelKey: 'common:device.updates.title',
      descriptionKey: 'common:device.updates.description',
    },
  },
}
