export { handleIpcInvoke, onIpcEvent, sendToRenderer } from './wrappers.ts'
