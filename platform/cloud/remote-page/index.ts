export { addRemotePage, findPageFolder } from './routes.ts'
