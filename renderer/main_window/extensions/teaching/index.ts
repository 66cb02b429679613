/** Skills that are made of what was done once. */
export { openWorkflowRecorder } from './open-workflow-recorder.ts'
export { useSkillGenerationStore } from './skill-generation-store.ts'
export { TeachAsSkillButton } from './teach-as-skill-button.tsx'
