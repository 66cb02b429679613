export { addUpdateFeed } from './routes.ts'
