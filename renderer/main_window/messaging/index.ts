export { pageValues } from './bridge.ts'
export { getOS, isWindows } from './operating-system.ts'
export { relayRendererEventsToLocalBus } from './relay.ts'
export { filePath, invokeFromRenderer, onRendererEvent, sendFromRenderer } from './wrappers.ts'
