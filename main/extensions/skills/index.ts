export { SkillsChannel } from './skills-channel.ts'
export { SkillsService } from './skills-service.ts'
