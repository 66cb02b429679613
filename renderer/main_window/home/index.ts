export { FirstPage, gateRoutes, landingRoutes, workspaceRoutes } from './routes.ts'
