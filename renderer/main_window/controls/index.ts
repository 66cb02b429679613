/** The devices of the account, the profiles that they run and the controls that they offer. */
export {
  DeviceControllerProvider,
  effectiveProfileOf,
  useCurrentDeviceFetching,
  useHubReconnection,
  useVirtualControllerLink,
} from './controller/index.ts'
export {
  followControlChanges,
  useGlobalCustomControlsStore,
  useLocalDeviceControls,
  useSyncDeviceCustomControls,
} from './custom-controls/index.ts'
export {
  deviceInitiatorRef,
  followDeviceChanges,
  useControlThrottleWarnings,
  useCurrentDeviceStore,
  useDeviceStore,
} from './devices/index.ts'
export {
  followProfileChanges,
  getFallbackProfile,
  useDefaultProfiles,
  useProfilesStore,
  usePublicProfilesStore,
} from './profiles/index.ts'
export { controlsSignOut } from './sign-out.ts'
