import { useAlertsStore } from '#renderer/alerts'
import { onRendererEvent } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { EnableCameraControls } from '#shared/features'
import { i18n } from '#shared/localization'

let isSaving = false

/**
 * Turns the camera controls on for the account. Answers whether they are on then; a second request during the first
 * comes to nothing, so that one who presses twice starts the camera once.
 */
export const enableCameraControls = async (): Promise<boolean> => {
  const { currentUser, updateUserPreferences } = useCurrentUserStore.getState()
  const preferences = currentUser?.userPreferences
  if (!preferences || isSaving) return false
  if (preferences.featureFlags.includes(EnableCameraControls)) return true
  isSaving = true
  const { resultType, errors } = await updateUserPreferences({
    ...preferences,
    featureFlags: [...preferences.featureFlags, EnableCameraControls],
  }).finally(() => {
    isSaving = false
  })
  if (resultType === 'Ok') return true
  console.error('The camera controls could not be turned on', resultType, ...errors)
  useAlertsStore.getState().showError(i18n.t('common:account.error.preferences'))
  return false
}

/** Turns the camera controls on when the panel asks for it. The result ends it. */
export const followCameraSwitch = (): (() => void) =>
  onRendererEvent('panel-enable-camera-controls', () => void enableCameraControls())
