export { gateRoutes, landingRoutes, workspaceRoutes } from './routes.ts'
