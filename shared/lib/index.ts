export { createUUID } from './create-uuid.ts'
export { initializeQueue } from './initialize-queue.ts'
export { sharedPromise } from './shared-promise.ts'
export { isWebAddress } from './web-address.ts'
