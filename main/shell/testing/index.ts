export { invokeFromPage, sendFromPage } from './electron.ts'
