export { isWebAddress } from './web-address.ts'
