export { addWhisperModels } from './whisper-models.ts'
