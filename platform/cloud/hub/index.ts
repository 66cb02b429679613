export type { Timing } from './connection.ts'
export { Hub } from './hub.ts'
