export { parseFrontMatter, splitFrontMatter } from './front-matter.ts'
export { SkillsChannel } from './skills-channel.ts'
export { SkillsService } from './skills-service.ts'
