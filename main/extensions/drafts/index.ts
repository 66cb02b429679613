export { registerNarrationRequests } from './narration.ts'
export { SkillGenerationChannel } from './skill-generation-channel.ts'
