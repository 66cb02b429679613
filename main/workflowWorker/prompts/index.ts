/** What the assistant's model is told, and how each family of models takes it. */
export { detectProfile, type ModelProfile } from './profiles.ts'
export { buildSystemPrompt } from './system-prompt.ts'
