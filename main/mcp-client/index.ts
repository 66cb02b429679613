/** Outside services that speak the model context protocol: how they are reached, and what they offer. */
export { type ConnectOptions, McpConnection, type ServerTool } from './connect.ts'
export { limitedFetch } from './limited-fetch.ts'
export type { NoteProgram } from './program-transport.ts'
export type { ReadResult } from './readable-result.ts'
