export { SkillGenerationChannel } from './skill-generation-channel.ts'
