/** The pages on which people find, make and change their app controls. Each loads when it is visited. */
export { editorRoutes, profileRoutes } from './routes.ts'
