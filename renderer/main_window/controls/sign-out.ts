import type { SignOutStep } from '#renderer/session'
import { useGlobalCustomControlsStore } from './custom-controls/index.ts'
import { useCurrentDeviceStore, useDeviceStore } from './devices/index.ts'
import { useProfilesStore, usePublicProfilesStore } from './profiles/index.ts'

/** Takes this computer out of the account, and forgets its devices, profiles and controls. */
export const controlsSignOut: SignOutStep = {
  name: 'devices, profiles and controls',
  async leave() {
    const { virtualDeviceId, disableDevice } = useDeviceStore.getState()
    if (!virtualDeviceId) return
    const { resultType } = await disableDevice(virtualDeviceId)
    return resultType === 'Ok' ? undefined : 'device-kept'
  },
  forget() {
    useDeviceStore.getState().clearDevices()
    useCurrentDeviceStore.getState().clearAll()
    useProfilesStore.getState().clearProfiles()
    usePublicProfilesStore.getState().clearProfiles()
    useGlobalCustomControlsStore.getState().clear()
  },
}
