/** The microphones and cameras of this computer. */
export { askForDevice, findDevices, type PermissionState } from './media-devices.ts'
