export { Feedback } from './feedback.ts'
export { addUsageRoutes } from './routes.ts'
