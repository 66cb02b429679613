/** What people added to the assistant, as a window knows it. */
export { mcpModeOptions } from './mcp-modes.ts'
export { connectorsSignOut, useEnabledMcpServers, useMcpStore, useMcpSync } from './mcp-store.ts'
export {
  type SkillMode,
  skillModeFor,
  skillModeOptions,
  skillModeTagVariant,
  skillModeUpdate,
} from './skill-modes.ts'
export { skillsSignOut, useEnabledSkills, useSkillsStore, useSkillsSync } from './skills-store.ts'
