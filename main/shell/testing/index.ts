/**
 * What tests of the main process put in the place of Electron, the cloud and the clock.
 *
 * For others:
 * - `FakeClock`: time that a test moves
 * - `fakeFork`: a worker process that the test plays
 * - `invokeFromPage`, `sendFromPage`: a window that asks and tells
 */

export { FakeClock } from './clock.ts'
export { forgetListeners, invokeFromPage, sendFromPage } from './electron.ts'
export { FakeEncryption } from './encryption.ts'
export { FakeHub } from './fake-hub.ts'
export { fakeFork } from './worker-process.ts'
