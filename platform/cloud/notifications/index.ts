export { Notifications } from './notifications.ts'
export { addNotificationRoutes } from './routes.ts'
