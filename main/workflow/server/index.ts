/** The model server as runs need it. */
export { SharedLlamaServer, type SharedLlamaServerInfo } from './shared-llama-server.ts'
