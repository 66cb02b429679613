/** The virtual gamepad, its driver, and what windows ask about it. */
export { GamepadService } from './gamepad-service.ts'
export { registerGamepadRequests } from './requests.ts'
