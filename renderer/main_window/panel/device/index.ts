/** Which device the panel controls, and how commands get there. */
export { changeDevice } from './change-device.ts'
export { executePanelCommand, useRemoteDeviceCommands } from './execute-panel-command.ts'
export { PanelAutoLauncher } from './panel-auto-launcher.tsx'
export { PanelDeviceSwitch } from './panel-device-switch.tsx'
export { useCurrentDeviceFetchingOverlay } from './use-current-device-fetching-overlay.ts'
export { useDeviceAutoStart } from './use-device-auto-start.ts'
export { useIsDeviceConnected } from './use-is-device-connected.ts'
export { isRemoteDevice, useIsRemoteDevice } from './use-is-remote-device.ts'
