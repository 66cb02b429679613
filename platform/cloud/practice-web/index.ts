export { addPracticeWeb } from './routes.ts'
