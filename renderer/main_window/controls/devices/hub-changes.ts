import { onRendererEvent } from '#renderer/messaging'
import { publish, subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useCurrentDeviceStore } from './current-device-store.ts'
import { useDeviceStore } from './device-store.ts'

/** Takes over what happens to the account's devices elsewhere; the result ends it. */
export const followDeviceChanges = (): (() => void) => {
  const { updateLocalDevice, removeLocalDevice, updateThrottleRules } = useDeviceStore.getState()
  return together(
    onRendererEvent('hub-device-added', (device) => {
      updateLocalDevice(device)
      publish('device-added', { device })
    }),
    onRendererEvent('hub-device-updated', updateLocalDevice),
    onRendererEvent('hub-device-deleted', removeLocalDevice),
    onRendererEvent('hub-throttle-rules-updated', ({ deviceTypeId, throttleRules }) =>
      updateThrottleRules(deviceTypeId, throttleRules),
    ),
    subscribe('profileDeleted', ({ profile }) => {
      const { currentProfile, resetCurrentProfile } = useCurrentDeviceStore.getState()
      if (currentProfile?.id && currentProfile.id === profile.id) void resetCurrentProfile()
    }),
  )
}
