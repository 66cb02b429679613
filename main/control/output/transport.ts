import type { ClipboardOperation, KeyboardOperation, KeyboardResult } from '#main/keyboardWorker'

export type Operation = KeyboardOperation | ClipboardOperation

/** The way to the keyboard worker, wherever the service runs. */
export interface OutputTransport {
  /** Whether keys are held. */
  readonly hasKeysDown: boolean
  /** False when nobody takes it now. */
  postMessage(operation: Operation): boolean
  /** Every result, also of operations of others; returns the function that ends it. */
  onResult(listener: (result: KeyboardResult) => void): () => void
}
