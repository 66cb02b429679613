import { RendererVirtualDeviceBridge } from './renderer-virtual-device-bridge.ts'

let globalVirtualController: RendererVirtualDeviceBridge | null = null

/** The command engine of this window: one for everything in it. */
export const virtualController = (): RendererVirtualDeviceBridge => {
  globalVirtualController ??= new RendererVirtualDeviceBridge()
  return globalVirtualController
}
