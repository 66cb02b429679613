/** What people added to the assistant, as a window knows it. */
export {
  type SkillMode,
  skillModeFor,
  skillModeOptions,
  skillModeTagVariant,
  skillModeUpdate,
} from './skill-modes.ts'
export { skillsSignOut, useEnabledSkills, useSkillsStore, useSkillsSync } from './skills-store.ts'
