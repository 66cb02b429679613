export { addDateService, DATE_SERVICE_PATH } from './routes.ts'
