/** The devices of the account, and the one that this window works with. */

export { useCurrentDeviceStore } from './current-device-store.ts'
export { deviceCrumb } from './device-crumb.ts'
export { displayNameOf, isUnnamedComputer } from './device-name.ts'
export {
  deviceInitiatorRef,
  findOwnComputer,
  selectOwnComputer,
  selectShownDevice,
  useDeviceStore,
} from './device-store.ts'
export { followDeviceChanges } from './hub-changes.ts'
export { usePanelRedirect, usePanelWindowStore } from './panel-redirect.ts'
export { followQuickChanges } from './quick-changes.ts'
export { hasUnsavedStars } from './unsaved-stars.ts'
export { useControlThrottleWarnings } from './use-control-throttle-warnings.ts'
