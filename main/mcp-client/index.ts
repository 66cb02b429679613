/** Outside services that speak the model context protocol: how they are reached, and what they offer. */
export { type AccessTokens, type ConnectOptions, McpConnection, type ServerTool } from './connect.ts'
