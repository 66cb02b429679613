/** What commands do on this computer: keys, text, pointer, gamepad, and the macros made of them. */

export type { TypeAtOnce, TypeThere } from './focused-typing.ts'
export { InputOrder } from './input-order.ts'
export { OutputDeviceService } from './output-device-service.ts'
export type { Operation, OutputTransport } from './transport.ts'
export { registerOutputRequests } from './window-requests.ts'
