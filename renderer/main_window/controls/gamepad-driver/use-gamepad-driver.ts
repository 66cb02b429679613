import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { invokeFromRenderer, pageValues } from '#renderer/messaging'
import { switchFeature } from '#renderer/settings'
import { EnableGamepadSupport } from '#shared/features'

type DriverState = 'unsupported' | 'missing' | 'installing' | 'installed'

const findState = async (): Promise<DriverState> => {
  if (pageValues().processOS !== 'Windows') return 'unsupported'
  if (!(await invokeFromRenderer('gamepad-is-supported'))) return 'unsupported'
  return (await invokeFromRenderer('gamepad-is-driver-installed')) ? 'installed' : 'missing'
}

/** What the virtual game controller needs, on the computers that can have one. */
export const useGamepadDriver = () => {
  const { t } = useTranslation()
  const [state, setState] = useState<DriverState>('unsupported')
  useEffect(() => {
    findState().then(setState, (error) => console.error('Failed to check gamepad driver status:', error))
  }, [])

  // The account's switch says the same as the driver.
  useEffect(() => {
    if (state === 'installed') void switchFeature(EnableGamepadSupport, true, { isAskedFor: false })
  }, [state])

  const install = async (): Promise<void> => {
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
  return { state, install }
}
