/** What the camera sees of a person, as commands. */
export { followCameraSwitch } from './follow-camera-switch.ts'
