/** What makes a window's commands reach this computer or another device. */
export { DeviceControllerProvider } from './device-controller-provider.tsx'
export { effectiveProfileOf } from './effective-profile.ts'
export { useCurrentDeviceFetching } from './use-current-device-fetching.ts'
export { useHubReconnection, useVirtualControllerLink } from './use-virtual-controller-link.ts'
