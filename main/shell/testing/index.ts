export { FakeClock } from './clock.ts'
export { invokeFromPage, sendFromPage } from './electron.ts'
export { FakeEncryption } from './encryption.ts'
export { fakeFork } from './worker-process.ts'
