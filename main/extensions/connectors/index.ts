export { McpChannel } from './mcp-channel.ts'
export { McpLibrary } from './mcp-library.ts'
export { McpService } from './mcp-service.ts'
export { ConnectorSecrets } from './secrets.ts'
