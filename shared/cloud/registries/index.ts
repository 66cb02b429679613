/** The cloud's registries: skills and MCP servers that people publish for others. */

export {
  type EnableRequest,
  type ExtensionRegistration,
  getOAuthCredentials,
  type McpOAuthCredentials,
  type McpRegistryServerRequest,
  mcpServerEndpoints,
  type PublishRequest,
  type RegistryAuth,
  type RegistryFilter,
  type RegistryTransport,
  registryEndpoints,
  registryLimits,
  type SkillPackage,
  type SkillPackageDownload,
  type SkillRegistryRequest,
  type SubmitRequest,
  skillEndpoints,
  skillPackageEndpoints,
} from './endpoints.ts'
export { McpServerClient } from './mcp-server-client.ts'
export { SkillClient } from './skill-client.ts'
