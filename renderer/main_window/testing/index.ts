export { FakeBridge } from './fake-bridge.ts'
export { useSampleTexts } from './sample-texts.ts'
