/**
 * The microphones and cameras of this computer.
 *
 * For others:
 * - `findChosenDevice`: the microphone or camera that somebody chose, also after its id has changed
 */

export { askForDevice, findChosenDevice, findDevices, type PermissionState } from './media-devices.ts'
