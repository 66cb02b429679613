import { onRendererEvent } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { EnableCameraControls } from '#shared/features'

const turnOn = async (): Promise<void> => {
  const { currentUser, updateUserPreferences } = useCurrentUserStore.getState()
  const preferences = currentUser?.userPreferences
  if (!preferences || preferences.featureFlags.includes(EnableCameraControls)) return
  const { resultType, errors } = await updateUserPreferences({
    ...preferences,
    featureFlags: [...preferences.featureFlags, EnableCameraControls],
  })
  if (resultType !== 'Ok') console.error('The camera controls could not be turned on', resultType, ...errors)
}

/** Turns the camera controls on for the account when the panel asks for it. The result ends it. */
export const followCameraSwitch = (): (() => void) =>
  onRendererEvent('panel-enable-camera-controls', () => void turnOn())
