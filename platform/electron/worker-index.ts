/** What workers have of the desktop framework's module. */
export { net } from './system/net.ts'
