export { landingRoutes, workspaceRoutes } from './routes.ts'
