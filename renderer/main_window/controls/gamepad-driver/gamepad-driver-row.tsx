import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { SettingsRow } from '#renderer/design-system/settings'
import { useGamepadDriver } from './use-gamepad-driver.ts'

/** Installs the driver, or says why that can't be done here. */
export const GamepadDriverRow = () => {
  const { t } = useTranslation()
  const { state, install } = useGamepadDriver()
  const title = t('common:gamepad.driver.title')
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
