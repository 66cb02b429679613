/** The devices of the account, the profiles that they run and the controls that they offer. */
export { controlsData } from './account-pieces.ts'
export { DeviceControllerProvider, effectiveProfileOf, useHubReconnection } from './controller/index.ts'
export { useGlobalCustomControlsStore } from './custom-controls/index.ts'
export {
  deviceInitiatorRef,
  displayNameOf,
  findOwnComputer,
  isUnnamedComputer,
  selectOwnComputer,
  selectShownDevice,
  useControlThrottleWarnings,
  useCurrentDeviceStore,
  useDeviceStore,
} from './devices/index.ts'
export { getFallbackProfile, useProfilesStore, usePublicProfilesStore } from './profiles/index.ts'
export { controlsSignOut } from './sign-out.ts'
export { useControls } from './use-controls.ts'
