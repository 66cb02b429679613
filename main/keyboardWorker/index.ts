/** What the keyboard worker and its owner say to each other. */
export { correctDictation, lineBreakPhrase } from './dictation-corrections.ts'
export type {
  ClipboardOperation,
  KeyboardOperation,
  KeyboardResult,
  KeyboardWorkerMessage,
  KeyboardWorkerRequest,
} from './protocol.ts'
