export { addVisionModels } from './vision-models.ts'
