/** The driver behind the virtual game controller. */
export { GamepadDriverRow } from './gamepad-driver-row.tsx'
export { useGamepadDriver } from './use-gamepad-driver.ts'
