/** The cloud's registries: skills and MCP servers that people publish for others. */

export type {
  ExtensionRegistration,
  McpRegistryServerRequest,
  PublishRequest,
  RegistryAuth,
  RegistryFilter,
  RegistryTransport,
  SkillPackageDownload,
  SkillRegistryRequest,
} from './endpoints.ts'
export { McpServerClient } from './mcp-server-client.ts'
export { SkillClient } from './skill-client.ts'
