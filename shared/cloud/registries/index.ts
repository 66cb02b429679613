/** The cloud's registries: skills and MCP servers that people publish for others. */
export { McpServerClient } from './mcp-server-client.ts'
export { SkillClient } from './skill-client.ts'
