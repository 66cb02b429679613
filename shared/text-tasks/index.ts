/**
 * Texts that a language model writes: what windows, the main process and its workers say of them.
 *
 * For others:
 * - `withoutControlMarks`: texts of files and pages that can't pass for a message or a call
 */

export * from './control-marks.ts'
export * from './dynamic-prompt.ts'
export * from './messages.ts'
export * from './prompts.ts'
export * from './records.ts'
