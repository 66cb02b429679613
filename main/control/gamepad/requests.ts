import { handleIpcInvoke } from '#main/shell/ipc'
import type { GamepadService } from './gamepad-service.ts'

/** Answers the windows about the gamepad's driver, and installs it for them. */
export const registerGamepadRequests = (gamepad: GamepadService): void => {
  handleIpcInvoke('gamepad-is-supported', () => gamepad.isPlatformSupported())
  handleIpcInvoke('gamepad-is-driver-installed', () => gamepad.isDriverInstalled())
  handleIpcInvoke('gamepad-install-driver', () => gamepad.downloadAndInstallDriver())
}
