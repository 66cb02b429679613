import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { Button } from '#renderer/design-system/buttons'
import { SettingsRow } from '#renderer/design-system/settings'
import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import type { SettingWidgetProps } from '../registry.ts'

type DriverState = 'unsupported' | 'missing' | 'installing' | 'installed'

const findState = async (): Promise<DriverState> => {
  if (pageValues().processOS !== 'Windows') return 'unsupported'
  if (!(await invokeFromRenderer('gamepad-is-supported'))) return 'unsupported'
  return (await invokeFromRenderer('gamepad-is-driver-installed')) ? 'installed' : 'missing'
}

/** Installs what the virtual game controller needs, on the computers that can have one. */
export const GamepadDriverSetting = ({ definition }: SettingWidgetProps) => {
  const { t } = useTranslation()
  const [state, setState] = useState<DriverState>('unsupported')
  useEffect(() => {
    findState().then(setState, (error) => console.error('Failed to check gamepad driver status:', error))
  }, [])

  const install = async () => {
    const { showError, showSuccess } = useAlertsStore.getState()
    const before = state
    setState('installing')
    const isInstalled = await invokeFromRenderer('gamepad-install-driver').catch((error) => {
      console.error('Failed to install gamepad driver:', error)
      return false
    })
    setState(isInstalled ? 'installed' : before)
    if (isInstalled) showSuccess(t('common:gamepad.driver.installSuccess'))
    else showError(t('common:gamepad.driver.installFailed'))
  }

  const title = t(definition.labelKey)
  if (state === 'unsupported')
    return <SettingsRow title={title} description={t('common:gamepad.platform.unsupportedDescription')} />
  const action = { missing: 'install', installing: 'installing', installed: 'reinstall' }[state]
  return (
    <SettingsRow
      title={title}
      description={t(`common:gamepad.driver.${state === 'installed' ? 'installed' : 'description'}`)}
    >
      <Button
        $size="small"
        $color={state === 'installed' ? 'secondary' : undefined}
        disabled={state === 'installing'}
        onClick={install}
      >
        {t(`common:gamepad.driver.${action}`)}
      </Button>
    </SettingsRow>
  )
}
