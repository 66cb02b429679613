import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls/devices'
import type { UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'

/**
 * Has a device run the profile that somebody chose for it, whatever program comes to the front next. False when
 * the cloud refuses.
 */
export const chooseProfile = async (deviceId: string, profile: UserDeviceProfile): Promise<boolean> => {
  const { isAutoProfileSwitchingDisabled, setDeviceProfile, overrideAppSwitching } = useDeviceStore.getState()
  const { showError, showSuccess } = useAlertsStore.getState()
  const { resultType } = await setDeviceProfile(deviceId, profile)
  if (resultType !== 'Ok') {
    showError(i18n.t('common:profileOptions.refused'))
    return false
  }
  if (isAutoProfileSwitchingDisabled()) return true
  overrideAppSwitching()
  showSuccess(i18n.t('common:profile.autoProfileSwitching.overridden'))
  return true
}
