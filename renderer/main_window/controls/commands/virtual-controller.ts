import { ProfileIntents } from '#renderer/controls/intents'
import {
  globalVirtualController,
  setGlobalVirtualController,
  type VirtualControllerBase,
} from '#shared/command-engine'
import { RendererVirtualDeviceBridge } from './renderer-virtual-device-bridge.ts'

/** The command engine of this window: one for everything in it. */
export const virtualController = (): VirtualControllerBase =>
  globalVirtualController ??
  setGlobalVirtualController(new RendererVirtualDeviceBridge({ nluService: new ProfileIntents() }))
