/** The model server as runs need it. */
export type { MemoryMode } from './records.ts'
export { SharedLlamaServer, type SharedLlamaServerState } from './shared-llama-server.ts'
