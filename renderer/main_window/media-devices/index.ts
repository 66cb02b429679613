/** The microphones and cameras of this computer. */
export { askForDevice, findChosenDevice, findDevices, type PermissionState } from './media-devices.ts'
