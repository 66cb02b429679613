import type { VirtualControllerBase } from './virtual-controller-base.ts'

/** The engine that everything in this process shares, once there is one. */
export let globalVirtualController: VirtualControllerBase | null = null

export const setGlobalVirtualController = (controller: VirtualControllerBase): VirtualControllerBase => {
  globalVirtualController = controller
  return controller
}
