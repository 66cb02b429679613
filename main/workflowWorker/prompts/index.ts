/** What the assistant's model is told, and how each family of models takes it. */
export { buildModelModeSystemPrompt, canReadSavedTexts, describeOutputContract } from './model-mode-prompt.ts'
export { detectProfile, type ModelProfile, withSampling } from './profiles.ts'
export { buildSystemPrompt } from './system-prompt.ts'
