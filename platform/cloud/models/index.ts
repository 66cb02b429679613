export { ModelLibrary } from './library.ts'
export { addModelRoutes } from './routes.ts'
