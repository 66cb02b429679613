export { OwnPhrases } from './controls.ts'
export { addControlRoutes } from './routes.ts'
