/** What the keyboard worker and its owner say to each other. */
export type {
  ClipboardOperation,
  KeyboardOperation,
  KeyboardResult,
  KeyboardWorkerMessage,
  KeyboardWorkerRequest,
} from './protocol.ts'
