/** What people added to the assistant, as a window knows it. */
export { mcpModeOptions } from './mcp-modes.ts'
export { connectorsSignOut, useEnabledMcpServers, useMcpStore, useMcpSync } from './mcp-store.ts'
export {
  type SkillMode,
  skillModeFor,
  // Connectors are used in the same three ways.
  skillModeFor as mcpModeFor,
  skillModeOptions,
  skillModeTagVariant,
  skillModeTagVariant as mcpModeTagVariant,
  skillModeUpdate,
  skillModeUpdate as mcpModeUpdate,
} from './skill-modes.ts'
export { skillsSignOut, useEnabledSkills, useSkillsStore, useSkillsSync } from './skills-store.ts'
