/** The ways from a device's name to its panel and its settings. */
export { DeviceControlButton } from './device-control-button.tsx'
export { useDeviceSettingsLink } from './use-device-settings-link.ts'
export { useIsControlled } from './use-is-controlled.ts'
