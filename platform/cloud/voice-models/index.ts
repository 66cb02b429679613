export { addVoiceModels, VoiceModels } from './voice-models.ts'
