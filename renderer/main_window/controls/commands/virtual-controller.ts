import { RendererVirtualDeviceBridge } from './renderer-virtual-device-bridge.ts'

let controller: RendererVirtualDeviceBridge | null = null

/** The command engine of this window: one for everything in it. */
export const virtualController = (): RendererVirtualDeviceBridge => {
  controller ??= new RendererVirtualDeviceBridge()
  return controller
}
