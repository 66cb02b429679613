export { invokeFromPage, sendFromPage } from './electron.ts'
export { FakeEncryption } from './encryption.ts'
