export { pageValues } from './bridge.ts'
export { relayRendererEventsToLocalBus } from './relay.ts'
export { invokeFromRenderer, onRendererEvent, sendFromRenderer } from './wrappers.ts'
