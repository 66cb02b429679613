/** Watches people do a task once, and keeps it as steps in the AI history. */
export { RecorderChannel } from './recorder-channel.ts'
export { RecorderService } from './recorder-service.ts'
