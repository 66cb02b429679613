/** The model server as runs need it. */
export { SharedLlamaServer, type SharedLlamaServerState } from './shared-llama-server.ts'
