export { RecordingController } from './recording-controller.ts'
