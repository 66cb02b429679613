/** Skills that the assistant learns, and the services that it may use. */
export {
  MAX_SKILL_DESCRIPTION_LENGTH,
  MAX_SKILL_NAME_LENGTH,
  slugifySkillName,
  type ValidationResult,
  validateSkillDescription,
  validateSkillName,
} from './skill-names.ts'
export * from './skills.ts'
