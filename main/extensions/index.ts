/** What people add to the assistant: skills that tell it how to do a task. */
export { SkillsChannel, SkillsService } from './skills/index.ts'
