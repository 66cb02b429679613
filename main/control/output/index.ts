/**
 * The acts of commands on this computer: keys, text, pointer, gamepad, and the macros made of them.
 *
 * For others:
 * - `InputOrder`: acting in a program only after the text before has arrived
 */

export { CommandGate } from './command-gate.ts'
export { correctDictation, isSignSaidAlone } from './dictation-corrections.ts'
export type { KeyboardAct } from './done-acts.ts'
export type { TypeAtOnce } from './focused-typing.ts'
export { GatedOutputs } from './gated-outputs.ts'
export { InputOrder } from './input-order.ts'
export { OutputDeviceService } from './output-device-service.ts'
export type { TypingManner } from './text-writer.ts'
export type { Operation, OutputTransport } from './transport.ts'
export { registerOutputRequests } from './window-requests.ts'
