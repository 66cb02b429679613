export { ModelLibrary } from './library.ts'
export { offerPracticeModel } from './practice.ts'
export { addModelRoutes } from './routes.ts'
