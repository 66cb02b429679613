export { createUUID } from './create-uuid.ts'
export { isWebAddress } from './web-address.ts'
