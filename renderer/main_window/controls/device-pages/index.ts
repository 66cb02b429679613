/** The devices of the account, and what can be added to them. */
export { deviceRoutes } from './routes.ts'
