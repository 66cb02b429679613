export { FakeBridge } from './fake-bridge.ts'
