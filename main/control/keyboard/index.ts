/** The owner of the keyboard worker. */
export { KeyboardWorkerChannel } from './keyboard-worker-channel.ts'
